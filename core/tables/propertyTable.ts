import type { JsContentImplementation } from '../model/behaviors/JsContentImplementation';
import type { MapStringPropertyDescriptor } from '../properties/MapStringPropertyDescriptor';
import type { MeasurementUnit } from '../properties/MeasurementUnit';
import { readPropertyText } from './propertyValues';

type UnitName =
  'Pixel' | 'PixelSpeed' | 'PixelAcceleration' | 'Second' | 'DegreeAngle' | 'AngularSpeed' | 'Newton';

/**
 * A row that fully describes a property of a behavior. Its value is stored under its name in the behavior's content,
 * where the runtime reads it.
 */
export interface PropertyRow {
  readonly name: string;
  readonly type:
    | 'number'
    | 'boolean'
    | 'string'
    | 'color'
    | 'choice'
    | 'resource'
    | 'behavior'
    | 'layer'
    | 'bitmask';
  /** The default value, also used for older content that has none. */
  readonly value: number | boolean | string;
  readonly label: string;
  readonly description?: string;
  readonly group?: string;
  readonly advanced?: boolean;
  readonly deprecated?: boolean;
  /** Strings, or values with labels. */
  readonly choices?: readonly (string | readonly [value: string, label: string])[];
  /**
   * The kind of a resource, the type of a required behavior, the bits of a bitmask (`bitCount=4`, `firstBit=4`), or what a
   * string names, so that it follows renames: a `layer`, an animation of its object (`objectAnimationName`), or `objects`
   * and groups, separated by commas.
   */
  readonly extraInfo?: string | readonly string[];
  /** Refuses other texts, and corrects the case of its own. */
  readonly acceptsOnlyChoices?: boolean;
  readonly unit?: MeasurementUnit;
  /** For tables that the runtime shares, which can't refer to the core library. */
  readonly unitName?: UnitName;
  /** Replaces the parsing of its type. Returns undefined to refuse the text. */
  readonly parse?: (text: string) => number | boolean | string | undefined;
  /** Panels refresh the other fields after it changes. */
  readonly affectsOthers?: boolean;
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
  bitmask: 'Bitmask',
} as const;

/**
 * Makes rows the properties of a behavior, or of what all behaviors of a type share in a scene. `vn` is the core
 * library, or as much of it as this needs. Texts are translated on access, if at all.
 */
export function withPropertyTable<Implementation extends JsContentImplementation>(
  implementation: Implementation,
  vn: {
    MapStringPropertyDescriptor: new () => MapStringPropertyDescriptor;
    MeasurementUnit?: Record<`get${UnitName}`, () => MeasurementUnit>;
  },
  rows: readonly PropertyRow[],
  translate = (text: string) => text,
): Implementation {
  implementation.initializeContent = (content) => {
    for (const { name, value } of rows) content.getOrCreateChild(name).setValue(value);
  };

  implementation.updateProperty = (content, name, text) => {
    const row = rows.find((candidate) => candidate.name === name);
    if (!row) return false;
    const value = parseValue(row, text);
    if (value === undefined) return false;
    content.getOrCreateChild(name).setValue(value);
    return true;
  };

  implementation.getProperties = (content) => {
    const properties = new vn.MapStringPropertyDescriptor();
    for (const row of rows) {
      const value = content.hasChild(row.name) ? content.getChild(row.name).getStringValue() : row.value;
      const unit = row.unitName ? vn.MeasurementUnit?.[`get${row.unitName}`]() : row.unit;
      describeProperty(properties, { ...row, unit }, String(value), translate);
    }
    return properties;
  };
  return implementation;
}

function parseValue(row: PropertyRow, text: string): PropertyRow['value'] | undefined {
  if (row.parse) return row.parse(text);
  return row.acceptsOnlyChoices ? findChoice(row.choices, text) : readPropertyText(row.type, text);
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
  if (row.affectsOthers) property.setHasImpactOnOtherProperties(true);
  for (const info of [row.extraInfo || []].flat()) property.addExtraInfo(info);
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
