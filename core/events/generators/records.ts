import type { JsonRecord } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';

/* Events as generators write them. */

export const instruction = (type: string, ...parameters: string[]): JsonRecord => ({
  type: { value: type },
  parameters,
});

export const standardEvent = (conditions: JsonRecord[], actions: JsonRecord[]): JsonRecord => ({
  type: eventTypes.standard,
  conditions,
  actions,
});

/** The action that returns the result of an expression. */
export const returnValue = (isNumber: boolean, value: string): JsonRecord =>
  instruction(isNumber ? 'SetReturnNumber' : 'SetReturnString', '', value);

export const returnBoolean = (value: 'yes' | 'no'): JsonRecord => instruction('SetReturnBoolean', '', value);
