/** The types of the values that properties give to events. All others are texts. */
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
 * The value that a text stands for in a property of a type. Numbers may be followed by anything: people type units.
 * Nothing when it isn't a number at all.
 */
export function readPropertyText(propertyType: string, text: string): number | boolean | string | undefined {
  const type = valueTypeOfProperty(propertyType);
  if (type === 'boolean') return text === '1' || text === 'true';
  if (type !== 'number') return text;
  const number = Number.parseFloat(text);
  return Number.isNaN(number) ? undefined : number;
}
