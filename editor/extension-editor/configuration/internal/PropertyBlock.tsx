/*
 * Draws the block that edits one property of a custom behavior or object: name, visibility, type,
 * unit, default value and texts. The type steers the form, as it decides whether a measurement
 * unit is offered and which fields stand in for the default value. Simple setters run inside the
 * change callback received from the parent, whereas changes of type or required behavior first
 * pass through the breakage warning. Renaming and retyping are left to the property edit
 * functions, which get the whole list.
 */
import type { NamedPropertyDescriptor } from '@core/library';
import {
  type PropertyList,
  renameProperty,
  setPropertyChoices,
  setPropertyType,
  setResourceKind,
} from '@editor/extensions/edits/properties';
import { setPropertyRequiredBehaviorType } from '@editor/extensions/requiredBehaviors';
import { mapFor, mapVector } from '@editor/project/mapFor';
import { CompactPropertiesEditorRowField } from '@editor/properties/compact/CompactPropertiesEditorRowField';
import { formatMeasurementUnitShortLabel } from '@editor/properties/measurementUnits';
import { msg, t } from '@foundation/i18n';
import { prefixWithEmDash } from '@foundation/text/prefixWithEmDash';
import { CompactColorField } from '@ui/compactFields/CompactColorField';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import { CompactTextAreaField } from '@ui/compactFields/CompactTextAreaField';
import { VisibilityIcon, VisibilityOffIcon } from '@ui/icons/icons';
import { Block, Fields, NameLine, type RevealRequest, Select, SelectRow, TextRow, useReveal } from './fields';
import { BehaviorTypeSelector, ChoicesEditor, ResourceKindSelector } from './selectors';
import { type Change, useBreakageWarning } from './useDeclarationEdits';
import { type PropertyListKind, propertyTypes } from './valueTypes';

interface PropertyProps {
  list: PropertyList;
  property: NamedPropertyDescriptor;
  change: Change;
}

/**
 * The values double as the names that getVisibility returns and that the selector compares against
 * when writing the flags.
 */
const visibilities = [
  { value: 'Visible', label: msg('Visible in editor') },
  { value: 'Advanced', label: msg('Advanced') },
  { value: 'Deprecated', label: msg('Deprecated') },
  { value: 'Hidden', label: msg('Hidden') },
];

/**
 * Reduces three independent flags to one choice, the strongest first: a property that is both
 * hidden and deprecated shows as Hidden. Visible is what remains when no flag is set.
 */
function getVisibility(property: NamedPropertyDescriptor): string {
  if (property.isHidden()) return 'Hidden';
  if (property.isDeprecated()) return 'Deprecated';
  return property.isAdvanced() ? 'Advanced' : 'Visible';
}

/**
 * A function rather than a constant, so that the labels are translated when the selector is drawn
 * and not when the module loads.
 */
const getUnitOptions = () => [
  { value: '', label: t('None') },
  ...mapFor(0, vn.MeasurementUnit.getDefaultMeasurementUnitsCount(), (index) => {
    const unit = vn.MeasurementUnit.getDefaultMeasurementUnitAtIndex(index);
    // An empty part is dropped together with its separator: a label "Pixel" with the short form
    // "px" reads "Pixel — px", and without a short form just "Pixel".
    const label = [unit.getLabel(), formatMeasurementUnitShortLabel(unit)]
      .filter(Boolean)
      .join('\u2002—\u2002');
    // The name is the key with which the selector looks the unit up again when it is chosen.
    return { value: unit.getName(), label };
  }),
];

/** All the fields of one property. */
export function PropertyBlock({
  revealed,
  onFocus,
  ...props
}: PropertyProps & { revealed: RevealRequest<NamedPropertyDescriptor> | null; onFocus(): void }) {
  // The same three props are also spread into ValueFields, so they are kept together instead of
  // being destructured in the signature.
  const { list, property, change } = props;
  const { block, nameField } = useReveal(property, revealed);
  const warnAboutBreakage = useBreakageWarning();
  const type = property.getType();
  // Shared properties are tested first, since the list of shared properties also belongs to a
  // behavior. The result filters the types on offer: one with an "only" list appears just for the
  // kinds named there, one without it appears for all.
  const kind: PropertyListKind = list.isShared
    ? 'shared'
    : list.scope.eventsBasedBehavior
      ? 'behavior'
      : 'object';
  // Choosing a visibility writes all three flags at once, so at most one stays set: going from
  // Deprecated to Advanced clears the first and sets the second. For a Behavior property the
  // selector is enabled only while the property is hidden.
  return (
    <Block ref={block} role="group" aria-label={property.getName()} onFocus={onFocus}>
      <NameLine>
        <CompactSemiControlledTextField
          ref={nameField}
          commitOnBlur
          placeholder={t('Enter the property name')}
          value={property.getName()}
          onChange={(name) => renameProperty(list, property, name)}
        />
        <div style={{ display: 'flex', flex: '0 1 170px', minWidth: 0 }}>
          <Select
            aria-label={t('Visibility')}
            value={getVisibility(property)}
            options={visibilities}
            icon={property.isHidden() ? VisibilityOffIcon : VisibilityIcon}
            disabled={type === 'Behavior' && !property.isHidden()}
            onChange={(value) =>
              change(() =>
                property
                  .setHidden(value === 'Hidden')
                  .setDeprecated(value === 'Deprecated')
                  .setAdvanced(value === 'Advanced'),
              )
            }
          />
        </div>
      </NameLine>
      <Fields>
        <SelectRow
          label={t('Type')}
          value={type}
          icon={propertyTypes.find(({ value }) => value === type)?.icon}
          options={propertyTypes
            .filter(({ only }) => only?.includes(kind) ?? true)
            .map(({ value, label }) => ({ value, label }))}
          onChange={(value) => warnAboutBreakage(() => setPropertyType(list, property, value))}
        />
        {(type === 'Number' || type === 'NumberWithChoices') && (
          <SelectRow
            label={t('Measurement unit')}
            value={property.getMeasurementUnit().getName()}
            options={getUnitOptions()}
            onChange={(name) =>
              change(() =>
                property.setMeasurementUnit(vn.MeasurementUnit.getDefaultMeasurementUnitByName(name)),
              )
            }
          />
        )}
        <ValueFields {...props} />
        <TextRow
          label={t('Short label')}
          placeholder={t('Make the purpose of the property easy to understand')}
          value={property.getLabel()}
          onChange={(text) => change(() => property.setLabel(text))}
        />
        <CompactTextAreaField
          label={t('Description')}
          labelColor="secondary"
          placeholder={msg('Optionally, explain the purpose of the property in more details')}
          rows={2}
          value={property.getDescription()}
          onChange={(text) => change(() => property.setDescription(text))}
        />
      </Fields>
    </Block>
  );
}

/** The default value, or what else the type needs. */
function ValueFields({ list, property, change }: PropertyProps) {
  // The hook is called ahead of the switch because React needs the same hooks in the same order on
  // each render, even after the type changes.
  const warnAboutBreakage = useBreakageWarning();
  const type = property.getType();
  const label = t('Default value');
  const value = property.getValue();
  // Default values are stored as text whatever the type, so the fields below can share this one
  // setter.
  const onChange = (text: string) => change(() => property.setValue(text));
  // Only the first entry of the extra info is read here, as the kind of a resource or the type of
  // a required behavior. It falls back to an empty string when there is no entry.
  const [extraInfo = ''] = property.getExtraInfo().toJSArray();
  const behavior = list.scope.eventsBasedBehavior;

  switch (type) {
    // This type offers no default value to edit.
    case 'LeaderboardId':
      return null;
    // Comparing with 'true' turns any other stored text into a valid option: 'false', an empty
    // value or 'True' all select False.
    case 'Boolean':
      return (
        <SelectRow
          label={label}
          value={String(value === 'true')}
          options={[
            { value: 'true', label: t('True (checked)') },
            { value: 'false', label: t('False (not checked)') },
          ]}
          onChange={onChange}
        />
      );
    case 'Color':
      return (
        <CompactPropertiesEditorRowField
          label={label}
          field={<CompactColorField disableAlpha color={value} onChange={onChange} />}
        />
      );
    case 'MultilineString':
      return (
        <CompactTextAreaField
          label={label}
          labelColor="secondary"
          placeholder={msg('ABC')}
          value={value}
          onChange={onChange}
        />
      );
    // Here the selector sets which kind of resource the property accepts, and no default value is
    // shown.
    case 'Resource':
      return (
        <ResourceKindSelector
          value={extraInfo}
          onChange={(kind) => change(() => setResourceKind(property, kind))}
        />
      );
    // Nothing is drawn unless the scope is that of a behavior, because the required type is tied
    // to the object type of that behavior. Changing it can break existing uses, hence the warning
    // around the change.
    case 'Behavior':
      return (
        behavior && (
          <BehaviorTypeSelector
            scope={list.scope}
            objectType={behavior.getObjectType()}
            value={extraInfo}
            onChange={(required) =>
              warnAboutBreakage(() =>
                change(() => setPropertyRequiredBehaviorType(list.accessor, behavior, property, required)),
              )
            }
          />
        )
      );
    case 'Choice':
    case 'NumberWithChoices': {
      // Copied into plain objects so that both fields below work from the same list.
      const choices = mapVector(property.getChoices(), (choice) => ({
        value: choice.getValue(),
        label: choice.getLabel(),
      }));
      // The selector gets labels prefixed with their value for reading, while the editor gets the
      // bare choices. Sharing the prefixed ones would save the prefix into the labels at the next
      // edit.
      return (
        <>
          <SelectRow
            label={label}
            value={value}
            options={choices.map((choice) => ({
              ...choice,
              label: prefixWithEmDash(choice.value, choice.label),
            }))}
            onChange={onChange}
          />
          <ChoicesEditor
            isNumber={type === 'NumberWithChoices'}
            choices={choices}
            setChoices={(changed) => change(() => setPropertyChoices(property, changed))}
          />
        </>
      );
    }
    // Types without a case of their own, Number among them, are edited as plain text; only the
    // placeholder differs.
    default:
      return (
        <TextRow
          label={label}
          placeholder={type === 'Number' ? '123' : t('ABC')}
          value={value}
          onChange={onChange}
        />
      );
  }
}
