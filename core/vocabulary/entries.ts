import { color, type Parameters } from '../tables/parameters';
import type { Action, Value } from '../tables/sections';

/** What objects and behaviors have in common, and short forms for the entries of which they have many. */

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

export const setImage = action(
  'Image',
  'Show another image.',
  'Change the image of {object} to {image}',
  { image: { type: 'imageResource', label: 'Image' } },
  'setTexture',
);
export const setTint = action(
  'Tint color',
  'Change the tint of an object. White shows its own colors.',
  'Change the tint of {object} to {color}',
  { color: color('Tint') },
  'setColor',
);
