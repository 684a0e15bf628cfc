/*
 * Converts a property descriptor into the field that the properties editors show for it.
 * `propertyToField` prepares what the fields have in common, binds the caller's accessors to the
 * property's name, and lets the lower-cased type decide which extras are added. No values are held
 * here: the field's closures read and write the instance through the accessors at each call.
 * Choice lists are likewise built when asked for. A null result means that the property is left
 * out.
 */
import type { LayersContainer, PropertyDescriptor, vnObject } from '@core/library';
import { keys } from '@core/tables/keys';
import { mapFor, mapVector } from '@editor/project/mapFor';
import { t } from '@foundation/i18n';
import { prefixWithEmDash } from '@foundation/text/prefixWithEmDash';
import { ResetIcon } from '@ui/icons/icons';
import { formatMeasurementUnitShortLabel, MeasurementUnitDescription } from '../measurementUnits';
import { parseFiniteNumber } from '../schema/fieldValues';
import type { FieldChoice, ValueField } from '../schema/PropertiesEditorField';

export interface PropertyAccessors<Instance> {
  getNumber(instance: Instance, name: string): number;
  getString(instance: Instance, name: string): string;
  getBoolean(instance: Instance, name: string): boolean;
  setNumber(instance: Instance, name: string, value: number): void;
  setString(instance: Instance, name: string, value: string): void;
  setBoolean(instance: Instance, name: string, value: boolean): void;
}

export interface FieldOptions {
  /** Whose behaviors and animations are offered as choices. */
  object?: vnObject | null;
  layersContainer?: LayersContainer | null;
  /** Highlights the labels of values that differ from their default. */
  showcaseNonDefaultValues?: boolean;
  hideResourceProperties?: boolean;
  shouldDisabledFieldsWithMixedValues?: boolean;
}

/** "maxSpeed" becomes "Max Speed". */
const toLabel = (name: string) => name.charAt(0).toUpperCase() + name.slice(1).replace(/(?<=.)[A-Z]/g, ' $&');

const toChoice = (name: string): FieldChoice => ({ value: name, label: name, labelIsUserDefined: true });

/**
 * Extra info strings follow the choices and serve as both value and label. Neither kind is flagged
 * as user defined, so `renderChoices` translates their labels, except empty ones and those with
 * braces.
 */
const getDeclaredChoices = (property: PropertyDescriptor): FieldChoice[] => [
  ...mapVector(property.getChoices(), (choice) => ({
    value: choice.getValue(),
    label: prefixWithEmDash(choice.getValue(), choice.getLabel()),
  })),
  ...mapVector(property.getExtraInfo(), (value) => ({ value, label: value })),
];

/**
 * Nameless animations are dropped, because the empty value already stands for "(no animation)",
 * which closes the list even when there is no object. Animations "Idle" and "" thus give "Idle"
 * and "(no animation)".
 */
function getAnimationChoices(object: vnObject | null | undefined): FieldChoice[] {
  const configuration = object?.getConfiguration();
  const names = configuration
    ? mapFor(0, configuration.getAnimationsCount(), (index) => configuration.getAnimationName(index))
    : [];
  return [...names.filter(Boolean).map(toChoice), { value: '', label: t('(no animation)') }];
}

/**
 * The highest index is listed first. A layer with an empty name keeps the empty value and is
 * merely labelled "Base layer".
 */
const getLayerChoices = (layers: LayersContainer | null | undefined): FieldChoice[] =>
  layers
    ? mapFor(0, layers.getLayersCount(), (index) => layers.getLayerAt(index).getName())
        .reverse()
        .map((name) => (name ? toChoice(name) : { value: '', label: t('Base layer') }))
    : [];

/**
 * With `bitCount=12` in the extra info, the key `bitCount` gives 12. A missing entry becomes an
 * empty text, which parses to NaN and so yields the fallback, as does a text that doesn't start
 * with a number.
 */
function readSetting(extraInfo: string[], key: string, fallback: number): number {
  const text = extraInfo.find((info) => info.startsWith(`${key}=`))?.slice(key.length + 1);
  const value = Number.parseInt(text ?? '', 10);
  return Number.isNaN(value) ? fallback : value;
}

/** Returns null for a property that gets no field. `defaultText` is null when no defaults are known. */
export function propertyToField<Instance>(
  name: string,
  property: PropertyDescriptor,
  defaultText: string | null,
  accessors: PropertyAccessors<Instance>,
  options: FieldOptions,
): ValueField<Instance> | null {
  const { object, showcaseNonDefaultValues = false } = options;
  // Case labels below must be in lower case, or they would never match.
  const kind = property.getType().toLowerCase();
  const extraInfo = property.getExtraInfo().toJSArray();
  // Null means that no default is known, which is not the same as 0: text that can't be parsed
  // counts as 0, and still gets a reset button.
  const defaultNumber = defaultText === null ? null : (parseFiniteNumber(defaultText) ?? 0);
  // Null and the empty text both mean unknown; "true" gives true, and other texts give false.
  const defaultBoolean = defaultText ? defaultText === 'true' : null;

  const common = {
    name,
    getLabel: () => property.getLabel() || toLabel(name),
    getDescription: () => property.getDescription(),
    getExtraDescription: () => name,
    visibility: property.isDeprecated() ? 'deprecated' : property.isAdvanced() ? 'advanced' : 'basic',
    hasImpactOnAllOtherFields: property.hasImpactOnOtherProperties(),
    disabled: options.shouldDisabledFieldsWithMixedValues ? () => 'onValuesDifferent' as const : undefined,
  } as const;
  // `Value` ties the getter, the setter and the default to one type, so the strict comparison in
  // `isHighlighted` compares a number with a number, not with its text.
  const access = <Value,>(
    get: (instance: Instance, name: string) => Value,
    set: (instance: Instance, name: string, value: Value) => void,
    defaultValue: Value | null,
  ) => ({
    ...common,
    getValue: (instance: Instance) => get(instance, name),
    setValue: (instance: Instance, value: Value) => set(instance, name, value),
    isHighlighted: (instance: Instance) => showcaseNonDefaultValues && get(instance, name) !== defaultValue,
  });
  // The accessors are handed over as bare functions, so they are called without `this` and can't
  // rely on it.
  const number = access(accessors.getNumber, accessors.setNumber, defaultNumber);
  const text = access(accessors.getString, accessors.setString, defaultText);
  const choice = (getChoices: () => FieldChoice[]) => ({ ...text, valueType: 'string', getChoices }) as const;

  switch (kind) {
    case 'number':
      return {
        ...number,
        valueType: 'number',
        defaultValue: defaultNumber,
        canBeUnlimitedUsingMinus1: extraInfo.includes('canBeUnlimitedUsingMinus1'),
        getEndAdornment: () => describeUnit(property),
        ...(defaultNumber !== null && {
          // The icon and its click handler are added only when a default is known. With a default
          // of 5, an instance at 7 gets the reset icon and one at 5 gets none.
          getEndAdornmentIcon: (instance: Instance) =>
            number.getValue(instance) === defaultNumber ? null : renderResetIcon,
          // Writes straight to the instance it is given; reporting the change is left to the
          // caller.
          onClickEndAdornment: (instance: Instance) => number.setValue(instance, defaultNumber),
        }),
      };
    case 'numberwithchoices':
      return { ...number, valueType: 'number', getChoices: () => getDeclaredChoices(property) };
    case 'bitmask':
      return {
        ...number,
        valueType: 'bitmask',
        defaultValue: defaultNumber,
        firstBit: readSetting(extraInfo, 'firstBit', 0),
        bitCount: readSetting(extraInfo, 'bitCount', 8),
      };
    case 'boolean':
      // An unknown default counts as false for highlighting, while `defaultValue` stays null.
      return {
        ...access(accessors.getBoolean, accessors.setBoolean, !!defaultBoolean),
        valueType: 'boolean',
        defaultValue: defaultBoolean,
      };
    case '':
    case 'string':
      return { ...text, valueType: 'string', defaultValue: defaultText };
    case 'color':
    case 'multilinestring':
      return { ...text, valueType: kind };
    case 'leaderboardid':
      return { ...text, valueType: 'leaderboardId' };
    case 'resource':
      return options.hideResourceProperties
        ? null
        : { ...text, valueType: 'resource', resourceKind: extraInfo[0] ?? '' };
    case 'choice':
      return choice(() => getDeclaredChoices(property));
    case 'behavior':
      // The first extra info is the behavior type to look for. A behavior with an empty type never
      // matches, even if that entry is empty.
      return {
        ...choice(() =>
          (object?.behaviors ?? [])
            .filter(({ type }) => type && type === extraInfo[0])
            .map((behavior) => toChoice(behavior.name)),
        ),
        isHiddenWhenOnlyOneChoice: true,
      };
    case 'objectanimationname':
      return choice(() => getAnimationChoices(object));
    case 'layer':
      return choice(() => getLayerChoices(options.layersContainer));
    case 'keyboardkey':
      return choice(() => [...keys.map((key) => toChoice(key.name)), { value: '', label: t('(no key)') }]);
    default:
      console.error(
        `A property with type=${kind} could not be mapped to a field. Ensure that this type is correct and understood by the IDE.`,
      );
      return null;
  }
}

const renderResetIcon = (className: string) => <ResetIcon className={className} />;

function describeUnit(property: PropertyDescriptor) {
  const unit = property.getMeasurementUnit();
  return {
    label: formatMeasurementUnitShortLabel(unit),
    tooltipContent: (
      <MeasurementUnitDescription
        label={unit.getLabel()}
        description={unit.getDescription()}
        elementsWithWords={unit.getElementsWithWords()}
      />
    ),
  };
}
