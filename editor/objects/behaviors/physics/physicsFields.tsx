/** The fields and rows that the editors of the 2D and the 3D physics behavior share. */
import type { Behavior, MapStringPropertyDescriptor, PropertyDescriptor } from '@core/library';
import {
  formatMeasurementUnitShortLabel,
  MeasurementUnitDescription,
} from '@editor/properties/measurementUnits';
import { TextValueField } from '@editor/properties/valueFields';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { t } from '@foundation/i18n';
import InputAdornment from '@mui/material/InputAdornment';
import Tooltip from '@mui/material/Tooltip';
import { CompactBitmaskField } from '@ui/compactFields/CompactBitmaskField';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { InfoIcon } from '@ui/icons/icons';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Spacer } from '@ui/layout/Spacer';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';

/** The current properties of a behavior, and the way to change them. */
export interface PropertiesForm {
  /**
   * Values are text, whatever the property's type, so the fields convert them on the way in and
   * out.
   */
  properties: MapStringPropertyDescriptor;
  write(name: string, value: string): void;
}

/**
 * The properties are fetched anew at each render, so the form must come from the current render to
 * show current values, including changes that one property causes in another.
 */
export function usePropertiesForm(behavior: Behavior, onBehaviorUpdated: () => void): PropertiesForm {
  const forceUpdate = useForceUpdate();
  return {
    properties: behavior.getProperties(),
    write(name, value) {
      // The behavior has to change first: both the render and the listener read from it. The
      // forced render is needed because React doesn't notice a change inside the behavior.
      behavior.updateProperty(name, value);
      forceUpdate();
      onBehaviorUpdated();
    },
  };
}

interface FieldProps {
  form: PropertiesForm;
  name: string;
  /**
   * The fields that take an id fall back to the property's name.
   */
  id?: string;
}

export const FieldsRow = ({ children }: { children: ReactNode }) => (
  <ResponsiveRowStack noMargin noColumnMargin>
    {children}
  </ResponsiveRowStack>
);

/** A `value` is shown in place of the property's. */
export function PropertyChoiceSelect({
  form,
  name,
  id = name,
  value,
  disabled,
}: FieldProps & { value?: string; disabled?: boolean }) {
  // The override affects the display only; a choice by the user is still written to the property.
  // It is compared with `??`, so even an empty text would be shown.
  const property = form.properties.get(name);
  return (
    <SelectField
      id={id}
      fullWidth
      disabled={disabled}
      floatingLabelText={property.getLabel()}
      value={value ?? property.getValue()}
      onChange={(_event, _index, chosen) => form.write(name, chosen)}
    >
      {property
        .getChoices()
        .toJSArray()
        .map((choice) => (
          <SelectOption
            key={choice.getValue()}
            value={choice.getValue()}
            label={choice.getLabel()}
            shouldNotTranslate
          />
        ))}
    </SelectField>
  );
}

/**
 * Reading and writing use different words: the box is ticked when the behavior reports 'true', but
 * a change is sent as '1' or '0'. Comparing with '1' here would leave the box unticked.
 */
export function PropertyFlag({ form, name }: FieldProps) {
  const property = form.properties.get(name);
  return (
    <Checkbox
      label={property.getLabel()}
      checked={property.getValue() === 'true'}
      onCheck={(_event, checked) => form.write(name, checked ? '1' : '0')}
    />
  );
}

/**
 * Shows the unit at the end of a number field, with its explanation in a tooltip.
 */
function PropertyMeasurementUnitAdornment({ property }: { property: PropertyDescriptor }) {
  const unit = property.getMeasurementUnit();
  // Without a unit, the property's own description takes the place of the unit's, behind an info
  // icon. With a unit, the tooltip has both, the property's description first. If there is
  // neither, the label of the undefined unit is shown.
  const showsHelp = unit.isUndefined() && property.getDescription() !== '';
  const described = showsHelp ? property : unit;
  const help = property.getDescription();
  return (
    <Tooltip
      describeChild
      title={
        <>
          {!showsHelp && help && <Text color="inherit">{help}</Text>}
          <MeasurementUnitDescription
            label={described.getLabel()}
            description={described.getDescription()}
            elementsWithWords={showsHelp ? '' : unit.getElementsWithWords()}
          />
        </>
      }
    >
      <InputAdornment position="end">
        {showsHelp ? <InfoIcon fontSize="small" /> : formatMeasurementUnitShortLabel(unit)}
      </InputAdornment>
    </Tooltip>
  );
}

/**
 * For these, whatever isn't above zero is stored as '0'. The test is written as "not greater than
 * 0" so that it also catches NaN: '-1' and an empty text both become '0', while '0.5' is kept as
 * typed. Other properties, such as `gravityScale`, may be negative.
 */
const neverNegative = new Set(['density', 'massOverride', 'friction', 'restitution']);

export function PropertyNumberField({
  form,
  name,
  id = name,
  step = 1,
  min,
}: FieldProps & { step?: number; min?: number }) {
  // `min` is just handed to the input; the text that gets written is corrected by `neverNegative`
  // alone.
  const property = form.properties.get(name);
  return (
    <TextValueField
      id={id}
      type="number"
      fullWidth
      floatingLabelFixed
      floatingLabelText={property.getLabel()}
      step={step}
      min={min}
      value={property.getValue()}
      onChange={(text) =>
        form.write(name, neverNegative.has(name) && !(Number.parseFloat(text) > 0) ? '0' : text)
      }
      endAdornment={<PropertyMeasurementUnitAdornment property={property} />}
    />
  );
}

/** `storedIn` names the property that holds the bits, when this one only labels some of them. */
export function PropertyBitmaskField({
  form,
  name,
  storedIn = name,
  ...bits
}: FieldProps & { storedIn?: string; firstBit?: number; bitCount: number }) {
  // Label and description come from `name`, but the bits are read from and written to `storedIn`.
  // The whole number is written back as decimal text, so rows that share a property must start
  // from its current value. Text that isn't a number reads as 0, with no bit set.
  const property = form.properties.get(name);
  return (
    <CompactBitmaskField
      id={name}
      {...bits}
      label={property.getLabel()}
      markdownDescription={property.getDescription()}
      value={Number.parseInt(form.properties.get(storedIn).getValue(), 10) || 0}
      onChange={(value) => form.write(storedIn, String(value))}
    />
  );
}

/**
 * Both the 2D and the 3D editor show this under the same identifier, despite its name.
 */
export const ShapeCollisionsNotice = () => (
  <DismissableNoticeMessage identifier="physics2-shape-collisions">
    {t(
      'The shape used in the Physics behavior is independent from the collision mask of the object. Be sure to use the "Collision" condition provided by the Physics behavior in the events. The usual "Collision" condition won\'t take into account the shape that you\'ve set up here.',
    )}
  </DismissableNoticeMessage>
);

/** Friction, restitution and damping. */
export const MovementRows = ({
  form,
  angularDampingId,
}: {
  form: PropertiesForm;
  /**
   * Passed in because the two editors use different ids for this field; the other three fields use
   * their property names.
   */
  angularDampingId: string;
}) => (
  <>
    <FieldsRow>
      <PropertyNumberField form={form} name="friction" step={0.1} />
      <PropertyNumberField form={form} name="restitution" step={0.1} />
    </FieldsRow>
    <Spacer />
    <FieldsRow>
      <PropertyNumberField form={form} name="linearDamping" step={0.05} />
      <PropertyNumberField form={form} name="angularDamping" step={0.05} id={angularDampingId} />
    </FieldsRow>
  </>
);
