import { readPropertyText } from '@core/tables/propertyValues';
import type { BehaviorContent, PropertyData } from '@core/tables/savedFormat';

export type PropertyValue = string | number | boolean;
export type PropertyValues = Record<string, PropertyValue>;

const readText = (type = '', text = ''): PropertyValue => readPropertyText(type, text) ?? 0;

/** The properties that the editor changed: the others may have changed in the game since. */
export const getChangedValues = (old: object = {}, current: object = {}): BehaviorContent =>
  Object.fromEntries(
    Object.entries(current).filter(([name, value]) => {
      const before = (old as BehaviorContent)[name];
      return value !== before && JSON.stringify(value) !== JSON.stringify(before);
    }),
  );

/**
 * The values that something keeps for the properties of its type. What an older project lacks has its default, and what
 * was stored before a property got another type is converted.
 */
export function readProperties(
  descriptors: readonly PropertyData[] = [],
  content: unknown = {},
): PropertyValues {
  const defaults = Object.fromEntries(
    descriptors.map(({ name, type, value }) => [name, readText(type, value)]),
  );
  const values = { ...defaults, ...(content as PropertyValues) };
  for (const { name, type } of descriptors)
    if (typeof values[name] !== typeof defaults[name])
      values[name] = readText(type, String(values[name] ?? ''));
  return values;
}
