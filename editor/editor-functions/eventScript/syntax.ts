/** What the writer and the parser of EventScript agree on. */

/** Opens and closes the code of a `js` event. */
export const codeDelimiter = '"""';

/** The conditions that have a syntax of their own. */
export const logicConditionTypes = {
  once: 'BuiltinCommonInstructions::Once',
  or: 'BuiltinCommonInstructions::Or',
  and: 'BuiltinCommonInstructions::And',
  not: 'BuiltinCommonInstructions::Not',
} as const;

export const splitLines = (text: string): string[] => text.split(/\r?\n/);
