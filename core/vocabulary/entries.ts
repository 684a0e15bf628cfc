import type { Action, Value } from './declarations';
import type { Parameters } from './parameters';

/** Short forms for the entries of which objects and behaviors have many. */

export const action = (
  name: string,
  help: string,
  sentence: string,
  parameters: Parameters,
  call: string,
): Action => ({ name, help, sentence, parameters, call });

/** A number that the runtime reads with `get...` and changes with `set...`. */
export const numberProperty = (
  property: string,
  name: string,
  label: string,
  more: Partial<Value> = {},
): Value => ({
  name,
  subject: `the ${name.charAt(0).toLowerCase()}${name.slice(1)}`,
  value: { type: 'number', label },
  get: `get${property}`,
  set: `set${property}`,
  ...more,
});

export const advanced = { isAdvanced: true };
