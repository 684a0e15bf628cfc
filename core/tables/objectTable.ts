import type { ObjectJsImplementation } from '../model/objects/ObjectJsImplementation';
import type { MapStringPropertyDescriptor } from '../properties/MapStringPropertyDescriptor';
import { describeProperty, findChoice, type PropertyRow } from './propertyTable';

type Value = string | number | boolean;

/** A property of an object whose data is a plain record. */
export interface ObjectPropertyRow extends Omit<PropertyRow, 'type' | 'value' | 'label'> {
  readonly type: PropertyRow['type'] | 'multilinestring';
  /** Rows without one can be set, but aren't listed. */
  readonly label?: string;
  /** Where the content stores it, if not under its name. */
  readonly field?: string;
  /** Shown when older content lacks the field. */
  readonly fallback?: Value;
  /** The fallback is also shown for 0 and for the empty text. */
  readonly isNeverEmpty?: boolean;
  readonly min?: number;
  readonly max?: number;
  readonly isStoredAsText?: boolean;
  readonly isHidden?: boolean;
  /** Another kind of resource that is accepted besides that of `extraInfo`. */
  readonly fallbackResourceKind?: string;
}

export interface ObjectTable {
  /** The content of a new object. */
  readonly content: object;
  readonly rows: readonly ObjectPropertyRow[];
  /** Texts that each instance stores for itself. */
  readonly instanceRows?: readonly { name: string; label: string; isHidden?: boolean }[];
}

/** Returns undefined for a text that the property refuses. */
function readValue(row: ObjectPropertyRow, text: string): Value | undefined {
  const { type, choices, min = -Infinity, max = Infinity } = row;
  if (row.parse) return row.parse(text);
  if (type === 'boolean') return text === '1';
  if (type === 'number' && !row.isStoredAsText) {
    const number = Number.parseFloat(text);
    return Number.isFinite(number) ? Math.min(max, Math.max(min, number)) : undefined;
  }
  return choices ? findChoice(choices, text) : text;
}

/** Rows that show their default when the content lacks them, take "true" like "1", and choices only in their own case. */
export const toStrictRows = (
  rows: readonly ObjectPropertyRow[],
  defaults: Readonly<Record<string, Value>>,
): ObjectPropertyRow[] =>
  rows.map((row) => ({
    ...row,
    fallback: defaults[row.name],
    ...(row.type === 'boolean' && { parse: (text) => text === '1' || text === 'true' }),
    ...(row.choices && { parse: (text) => (findChoice(row.choices, text) === text ? text : undefined) }),
  }));

function showValue({ type, fallback, isNeverEmpty }: ObjectPropertyRow, stored: unknown): string {
  const empty = type === 'boolean' ? false : type === 'number' ? 0 : '';
  return String((isNeverEmpty ? stored || fallback : (stored ?? fallback)) ?? empty);
}

/** Makes the configuration of an object type from a table. `vn` is the core library, or as much of it as this needs. */
export function makeObjectImplementation(
  vn: {
    ObjectJsImplementation: new () => ObjectJsImplementation;
    MapStringPropertyDescriptor: new () => MapStringPropertyDescriptor;
  },
  translate: (text: string) => string,
  { content, rows, instanceRows = [] }: ObjectTable,
): ObjectJsImplementation {
  const implementation = new vn.ObjectJsImplementation();
  implementation.content = { ...content };

  implementation.getProperties = function (this: ObjectJsImplementation) {
    const properties = new vn.MapStringPropertyDescriptor();
    for (const row of rows) {
      const { name, label, field = name } = row;
      if (label === undefined) continue;
      const value = showValue(row, this.content?.[field]);
      describeProperty(properties, { ...row, type: 'string', label, value }, value, translate);
      const property = properties.get(name).setType(row.type);
      if (row.fallbackResourceKind) property.addExtraInfo(row.fallbackResourceKind);
      if (row.isHidden) property.setHidden(true);
    }
    return properties;
  };
  implementation.updateProperty = function (this: ObjectJsImplementation, name, text) {
    const row = rows.find((candidate) => candidate.name === name);
    const value = row && readValue(row, text);
    if (!row || value === undefined || !this.content) return false;
    this.content[row.field ?? name] = value;
    return true;
  };

  implementation.getInitialInstanceProperties = (instance) => {
    const properties = new vn.MapStringPropertyDescriptor();
    for (const { name, label, isHidden = false } of instanceRows)
      properties
        .getOrCreate(name)
        .setValue(instance.getRawStringProperty(name))
        .setType('string')
        .setLabel(translate(label))
        .setHidden(isHidden);
    return properties;
  };
  implementation.updateInitialInstanceProperty = (instance, name, text) => {
    if (!instanceRows.some((row) => row.name === name)) return false;
    instance.setRawStringProperty(name, text);
    return true;
  };
  return implementation;
}
