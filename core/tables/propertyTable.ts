import type { MapStringPropertyDescriptor } from '../events/properties/MapStringPropertyDescriptor';
import type { MeasurementUnit } from '../metadata/MeasurementUnit';
import type { JsContentImplementation } from '../model/behaviors/JsContentImplementation';
import { readPropertyText } from './propertyValues';

/**
 * A row that fully describes a property of a behavior. Its value is stored under its name in the behavior's content,
 * where the runtime reads it.
 */
export interface PropertyRow {
  readonly name: string;
  readonly type: 'number' | 'boolean' | 'string' | 'color' | 'choice' | 'resource' | 'behavior' | 'layer';
  /** The default value, also used for older content that has none. */
  readonly value: number | boolean | string;
  readonly label: string;
  readonly description?: string;
  readonly group?: string;
  readonly advanced?: boolean;
  readonly deprecated?: boolean;
  /** Strings, or values with labels. */
  readonly choices?: readonly (string | readonly [value: string, label: string])[];
  /** The kind of a resource, or the type of a required behavior. */
  readonly extraInfo?: string;
  /** Refuses other texts, and corrects the case of its own. */
  readonly acceptsOnlyChoices?: boolean;
  readonly unit?: MeasurementUnit;
}

const descriptorTypes = {
  number: 'Number',
  boolean: 'Boolean',
  string: 'String',
  color: 'Color',
  choice: 'Choice',
  resource: 'resource',
  behavior: 'Behavior',
  layer: 'layer',
} as const;

/**
 * Makes rows the properties of a behavior, or of what all behaviors of a type share in a scene. `vn` is the core
 * library, or as much of it as this needs. Texts are translated on access, if at all.
 */
export function withPropertyTable<Implementation extends JsContentImplementation>(
  implementation: Implementation,
  vn: { MapStringPropertyDescriptor: new () => MapStringPropertyDescriptor },
  rows: readonly PropertyRow[],
  translate = (text: string) => text,
): Implementation {
  implementation.initializeContent = (content) => {
    for (const { name, value } of rows) content.getOrCreateChild(name).setValue(value);
  };

  implementation.updateProperty = (content, name, text) => {
    const row = rows.find((candidate) => candidate.name === name);
    if (!row) return false;
    const value = row.acceptsOnlyChoices ? findChoice(row.choices, text) : readPropertyText(row.type, text);
    if (value === undefined) return false;
    content.getOrCreateChild(name).setValue(value);
    return true;
  };

  implementation.getProperties = (content) => {
    const properties = new vn.MapStringPropertyDescriptor();
    for (const row of rows) {
      const value = content.hasChild(row.name) ? content.getChild(row.name).getStringValue() : row.value;
      describeProperty(properties, row, String(value), translate);
    }
    return properties;
  };
  return implementation;
}

/** Adds a property as its row has it, with its current value. */
export function describeProperty(
  properties: MapStringPropertyDescriptor,
  row: PropertyRow,
  value: string,
  translate: (text: string) => string,
): void {
  const property = properties
    .getOrCreate(row.name)
    .setValue(value)
    .setType(row.type === 'string' && row.choices ? 'Choice' : descriptorTypes[row.type])
    .setLabel(translate(row.label));
  if (row.description) property.setDescription(translate(row.description));
  if (row.group) property.setGroup(translate(row.group));
  if (row.advanced) property.setAdvanced(true);
  if (row.deprecated) property.setDeprecated(true);
  if (row.unit) property.setMeasurementUnit(row.unit);
  if (row.extraInfo) property.addExtraInfo(row.extraInfo);
  for (const choice of row.choices ?? []) {
    const [chosen, label] = typeof choice === 'string' ? [choice, choice] : choice;
    property.addChoice(chosen, translate(label));
  }
}

/** Ignores the case. */
export const findChoice = (choices: PropertyRow['choices'], text: string): string | undefined =>
  choices
    ?.map((choice) => (typeof choice === 'string' ? choice : choice[0]))
    .find((value) => value.toLowerCase() === text.toLowerCase());
