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

/** Parsers for rows of a property table. */
export const parseOnlyOneAsTrue = (text: string): boolean => text === '1';
export function parseInteger(text: string): number | undefined {
  const number = Number.parseInt(text, 10);
  return Number.isNaN(number) ? undefined : number;
}
export function parseAtLeastZero(text: string): number | undefined {
  const number = Number.parseFloat(text);
  return Number.isNaN(number) ? undefined : Math.max(0, number);
}

/** What the runtime needs of a row of a property table. */
export interface PropertyDefault {
  readonly name: string;
  readonly value: number | boolean | string;
}

type Widened<Value> = Value extends number ? number : Value extends boolean ? boolean : string;

/** The values of a table's properties, by name. Declare the table `as const`. */
export type TableValues<Rows extends readonly PropertyDefault[]> = {
  [Row in Rows[number] as Row['name']]: Widened<Row['value']>;
};

/** Lets the runtime share a table with the declaration: returns the stored values, and the defaults of missing ones. */
export const readPropertyValues = <Rows extends readonly PropertyDefault[]>(
  rows: Rows,
  stored: Readonly<Record<string, unknown>> = {},
): TableValues<Rows> =>
  Object.fromEntries(
    rows.map(({ name, value }) => [name, typeof stored[name] === typeof value ? stored[name] : value]),
  ) as TableValues<Rows>;
