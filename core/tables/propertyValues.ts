/** The types of the values that properties give to events. All others are strings. */
const valueTypes = new Map([
  ['number', 'number'],
  ['numberwithchoices', 'number'],
  ['bitmask', 'number'],
  ['boolean', 'boolean'],
  ['behavior', 'behavior'],
]);
export const valueTypeOfProperty = (propertyType: string): string =>
  valueTypes.get(propertyType.toLowerCase()) ?? 'string';

/**
 * Parses a string as a property value of a type. Numbers may be followed by anything, since users type units. Undefined
 * if it isn't a number at all.
 */
export function readPropertyText(propertyType: string, text: string): number | boolean | string | undefined {
  const type = valueTypeOfProperty(propertyType);
  if (type === 'boolean') return text === '1' || text === 'true';
  if (type !== 'number') return text;
  const number = Number.parseFloat(text);
  return Number.isNaN(number) ? undefined : number;
}
