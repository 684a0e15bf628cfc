/** Turns the properties that a type declares into a schema. */
import type { Effect, MapStringPropertyDescriptor, PropertyDescriptor, VectorString } from '@core/library';
import { arrangeFields } from '../internal/arrangeFields';
import { type FieldOptions, type PropertyAccessors, propertyToField } from '../internal/propertyToField';
import { parseFiniteNumber } from './fieldValues';
import type { Schema } from './PropertiesEditorField';

/**
 * A property that is both advanced and deprecated passes `Advanced` and `Deprecated`, but not
 * `Basic`.
 */
const visibilityFilters = {
  All: () => true,
  Basic: (property) => !property.isAdvanced() && !property.isDeprecated(),
  Advanced: (property) => property.isAdvanced(),
  Deprecated: (property) => property.isDeprecated(),
} satisfies Record<string, (property: PropertyDescriptor) => boolean>;

type Properties = { has(name: string): boolean; get(name: string): PropertyDescriptor };

interface SchemaOptions extends FieldOptions {
  properties: MapStringPropertyDescriptor;
  defaultValueProperties?: Properties | null;
  visibility?: keyof typeof visibilityFilters;
  /** The names of the groups, in display order. */
  propertyGroups?: VectorString | null;
}

/**
 * `has` is asked before `get`, so a name that the map lacks reads as an empty text.
 */
const getText = (properties: Properties, name: string) =>
  properties.has(name) ? properties.get(name).getValue() : '';

/**
 * Both exported functions end here and differ only in their accessors, which decide where values
 * are read and written. Fields are collected in the order of the map's keys, each with its group,
 * and only then arranged.
 */
function makeSchema<Instance>(
  options: SchemaOptions,
  accessors: PropertyAccessors<Instance>,
): Schema<Instance> {
  const { properties, defaultValueProperties, visibility = 'All', propertyGroups } = options;
  const fields = properties
    .keys()
    .toJSArray()
    .flatMap((name) => {
      const property = properties.get(name);
      // An empty array makes `flatMap` drop the property, as happens below when `propertyToField`
      // returns no field.
      if (property.isHidden() || !visibilityFilters[visibility](property)) return [];
      // Null means that no defaults were given at all, while '' means that the defaults lack this
      // name or hold an empty text.
      const defaultText = defaultValueProperties ? getText(defaultValueProperties, name) : null;
      const field = propertyToField(name, property, defaultText, accessors, options);
      return field ? [{ field, group: property.getGroup() }] : [];
    });
  return arrangeFields(fields, propertyGroups?.toJSArray() ?? []);
}

export function propertiesMapToSchema<Instance>({
  getPropertyValue,
  onUpdateProperty,
  ...options
}: SchemaOptions & {
  getPropertyValue(instance: Instance, name: string): string;
  onUpdateProperty(instance: Instance, name: string, text: string): void;
}): Schema<Instance> {
  return makeSchema<Instance>(options, {
    // Values are stored as text here, so numbers are parsed on each read: a text without a leading
    // finite number reads as 0.
    getNumber: (instance, name) => parseFiniteNumber(getPropertyValue(instance, name)) ?? 0,
    getString: getPropertyValue,
    getBoolean: (instance, name) => getPropertyValue(instance, name) === 'true',
    setNumber: (instance, name, value) => onUpdateProperty(instance, name, String(value)),
    setString: onUpdateProperty,
    setBoolean: (instance, name, value) => onUpdateProperty(instance, name, value ? '1' : '0'),
  });
}

/** `defaultValueProperties` are those of the effect's type. An effect only stores the parameters that were set. */
export function effectPropertiesToSchema(
  options: Pick<
    SchemaOptions,
    'object' | 'visibility' | 'hideResourceProperties' | 'showcaseNonDefaultValues'
  > & {
    defaultValueProperties: MapStringPropertyDescriptor;
  },
): Schema<Effect> {
  const getDefault = (name: string) => getText(options.defaultValueProperties, name);
  // The fields come from the type's declared properties, not from the effect, so parameters that
  // were never set still get a field. The same map also supplies the default texts.
  return makeSchema<Effect>(
    { ...options, properties: options.defaultValueProperties },
    {
      // The choice depends on whether the parameter is stored, not on its value. With a declared
      // default of "0.5", an effect without the parameter reads 0.5, but one that stores 0 reads
      // 0.
      getNumber: (effect, name) =>
        effect.hasDoubleParameter(name)
          ? effect.getDoubleParameter(name)
          : (parseFiniteNumber(getDefault(name)) ?? 0),
      getString: (effect, name) =>
        effect.hasStringParameter(name) ? effect.getStringParameter(name) : getDefault(name),
      getBoolean: (effect, name) =>
        effect.hasBooleanParameter(name) ? effect.getBooleanParameter(name) : getDefault(name) === 'true',
      // Writing stores the parameter even when the value equals the default, so from then on the
      // getters above stop falling back to the declared text.
      setNumber: (effect, name, value) => effect.setDoubleParameter(name, value),
      setString: (effect, name, value) => effect.setStringParameter(name, value),
      setBoolean: (effect, name, value) => effect.setBooleanParameter(name, value),
    },
  );
}
