import type { PropertyData } from '../../data';
import { readNumber } from '../../variables/readNumber';

export type PropertyValue = string | number | boolean;
export type PropertyValues = Record<string, PropertyValue>;

function readDefault({ type = '', value = '' }: PropertyData): PropertyValue {
  const kind = type.toLowerCase();
  if (kind === 'number') return readNumber(value);
  return kind === 'boolean' ? value === 'true' : value;
}

/** The values that something keeps for the properties of its type. What an older project lacks has its default. */
export function readProperties(
  descriptors: readonly PropertyData[] = [],
  content: unknown = {},
): PropertyValues {
  const defaults = Object.fromEntries(descriptors.map((property) => [property.name, readDefault(property)]));
  return { ...defaults, ...(content as PropertyValues) };
}
