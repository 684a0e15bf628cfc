/*
 * Chooses the full-size control for a field in a dialog and turns its events into writes on the
 * form. Value types with a control of their own are dealt with one by one, and remaining text
 * fields go to `StringControl`, which chooses between autocompletion, a select and a text input.
 * Much of the logic guards differing instances: a control may report the text it was given without
 * any edit by the user, and that must not overwrite the separate values. Each handler therefore
 * compares the reported text with what was shown before it calls `writeValue`, where such an echo
 * is possible.
 */
import { ResourceSelectorWithThumbnail } from '@editor/pickers/resources/ResourceSelectorWithThumbnail';
import { t } from '@foundation/i18n';
import InputAdornment from '@mui/material/InputAdornment';
import Tooltip from '@mui/material/Tooltip';
import { RaisedButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CompactBitmaskField } from '@ui/compactFields/CompactBitmaskField';
import { AutocompleteField } from '@ui/fields/AutocompleteField';
import { ColorField } from '@ui/fields/ColorField';
import { InlineCheckbox } from '@ui/fields/InlineCheckbox';
import { SelectField } from '@ui/fields/SelectField';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { EditIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { LeaderboardField } from '../leaderboards/LeaderboardField';
import { getFieldValue, isFieldDisabled, parseFiniteNumber } from '../schema/fieldValues';
import type { StringField } from '../schema/PropertiesEditorField';
import {
  describeField,
  editButtonMarker,
  type FieldProps,
  getMultipleValuesText,
  renderChoices,
  reportMissingProject,
  writeValue,
} from './form';

/** Fields of a row share its width equally. */
const fillRow = { flex: 1, width: 'auto' };

/** The full-size control of one field. */
export function DialogField<Instance>({ form, field }: FieldProps<Instance>) {
  const { instances, project } = form;
  const { isMixed, label, description, disabled } = describeField({ form, field });
  // The id and texts that most full-size controls take under the same prop names.
  const labels = { id: field.name, floatingLabelText: label, helperMarkdownText: description };
  // Numbers and checkboxes stay usable while the instances differ.
  const isAlwaysDisabled = isFieldDisabled({ instances, field, mixedValues: false });
  // Icon fields exist only in the compact style, and the marker entry isn't drawn as a field.
  if (field.name === editButtonMarker || field.valueType === 'enumIcon') return null;

  // Differing instances give the indeterminate look rather than the state of one of them. The next
  // click writes a plain true or false through the form.
  if (field.valueType === 'boolean')
    return (
      <InlineCheckbox
        id={field.name}
        label={
          description ? (
            <>
              {label}
              <Text size="body-small" color="secondary" noMargin displayAsBlockContainer>
                <MarkdownText source={description} />
              </Text>
            </>
          ) : (
            label
          )
        }
        checked={!isMixed && !!getFieldValue({ instances, field })}
        indeterminate={isMixed}
        onCheck={(_event, isChecked) => writeValue(form, field, isChecked)}
        disabled={isAlwaysDisabled}
      />
    );

  // The compact control serves dialogs as well. A missing value counts as 0, and the number of
  // bits falls back to 8.
  if (field.valueType === 'bitmask')
    return (
      <Column noMargin expand>
        <CompactBitmaskField
          id={field.name}
          label={label}
          markdownDescription={description}
          value={getFieldValue({ instances, field }) || 0}
          firstBit={field.firstBit}
          bitCount={field.bitCount ?? 8}
          onChange={(value) => writeValue(form, field, value)}
        />
      </Column>
    );

  if (field.valueType === 'number') {
    // Kept as text because it is both what the input shows and what `onChange` compares with. If
    // two instances hold 5 and 8 and "5" is shown, leaving the field reports "5" and nothing is
    // written, while typing "7" writes 7.
    const value = String(getFieldValue({ instances, field }));
    const common = { ...labels, value, style: fillRow, disabled: isAlwaysDisabled };
    // Choices are compared as text and converted back on selection; text that isn't a finite
    // number becomes 0.
    if (field.getChoices)
      return (
        <SelectField
          {...common}
          onChange={(_event, _index, text) => writeValue(form, field, parseFiniteNumber(text) ?? 0)}
        >
          {renderChoices(field.getChoices())}
        </SelectField>
      );
    // The unit is taken from the first instance, and no adornment is drawn if its label is empty.
    const unit = field.getEndAdornment?.(form.first);
    return (
      <SemiControlledTextField
        {...common}
        type="number"
        floatingLabelFixed
        onChange={(text) => {
          const number = parseFiniteNumber(text);
          // Leaving the field must not copy the first instance's number to the others.
          if (number !== null && text !== value) writeValue(form, field, number);
        }}
        endAdornment={
          unit?.label && (
            <Tooltip title={unit.tooltipContent} describeChild>
              <InputAdornment position="end">{unit.label}</InputAdornment>
            </Tooltip>
          )
        }
      />
    );
  }

  const firstValue = getFieldValue({ instances, field });
  // For differing instances this is a message, not a value, so it may be shown but must not be
  // written.
  const value = isMixed ? getMultipleValuesText() : firstValue;
  // Stops that message from being stored when a control hands it back unchanged. When the
  // instances agree, every report is written, even one that equals the current value.
  const onChange = (text: string) => {
    if (!isMixed || text !== value) writeValue(form, field, text);
  };
  switch (field.valueType) {
    // Gets the first instance's color even when the instances differ, since the "multiple values"
    // text isn't a color.
    case 'color':
      return (
        <Column noMargin expand>
          <ColorField {...labels} disableAlpha fullWidth color={firstValue} onChange={onChange} />
        </Column>
      );
    // Needs its own comparison: it shows `firstValue`, which the check in `onChange` doesn't
    // recognize as unchanged. Without it, leaving the field would copy the first instance's text
    // to the others.
    case 'multilinestring':
      return (
        <SemiControlledTextField
          {...labels}
          multiline
          floatingLabelFixed
          style={fillRow}
          value={firstValue}
          onChange={(text) => text !== firstValue && onChange(text)}
        />
      );
    case 'resource':
      // A resource can't be picked without a project, so this is reported, while the leaderboard
      // field below just shows nothing.
      if (!project) return reportMissingProject();
      return (
        <ResourceSelectorWithThumbnail
          {...labels}
          project={project}
          projectScopedContainersAccessor={form.projectScopedContainersAccessor}
          resourceKind={field.resourceKind}
          resourceName={value}
          onChange={onChange}
        />
      );
    case 'leaderboardId':
      return (
        project && (
          <LeaderboardField
            {...labels}
            project={project}
            value={value}
            onChange={onChange}
            fieldStyle={fillRow}
          />
        )
      );
    // Unlike numbers and checkboxes, these fields use the `disabled` state from `describeField`,
    // not `isAlwaysDisabled`.
    default:
      return (
        <StringControl
          field={field as StringField<Instance>}
          control={{ ...labels, value, disabled, onChange }}
          isMixed={isMixed}
          isSingleInstance={instances.length === 1}
        />
      );
  }
}

interface StringControlProps<Instance> {
  field: StringField<Instance>;
  control: { id: string; value: string; disabled: boolean; onChange(text: string): void };
  isMixed: boolean;
  isSingleInstance: boolean;
}

/**
 * Tests the richest control first: choices with autocompletion, then choices alone, then free text
 * with or without an edit button. An empty list of choices still counts as having choices.
 */
function StringControl<Instance>({
  field,
  control,
  isMixed,
  isSingleInstance,
}: StringControlProps<Instance>) {
  const { value, onChange } = control;
  const choices = field.getChoices?.();
  if (choices && field.isAutocompleted) {
    // Differing instances count as valid because `value` then holds the "multiple values" text,
    // which is in no list of choices.
    const isValid = field.isAllowingAnyValue || isMixed || choices.some((choice) => choice.value === value);
    // With the choices "a" and "b", the value "c" gives the message that quotes "c", and an empty
    // value gives the one that asks for a selection. Neither is shown while the value is valid.
    const problem = value
      ? t('You must select a valid value. "{value}" is not valid.', { value })
      : t('You must select a value.');
    return (
      <AutocompleteField
        {...control}
        fullWidth
        completesTypedText={!field.isAllowingAnyValue}
        dataSource={choices.map((choice) => ({ text: choice.value, value: choice.value }))}
        errorText={isValid ? undefined : problem}
      />
    );
  }
  if (choices)
    return (
      <SelectField {...control} style={fillRow} onChange={(_event, _index, text) => onChange(text)}>
        {renderChoices(choices)}
      </SelectField>
    );

  const textField = <SemiControlledTextField {...control} floatingLabelFixed style={fillRow} />;
  const { onEditButtonClick, onEditButtonBuildMenuTemplate } = field;
  // The row with a button is only for fields that have a click handler; a menu template alone
  // doesn't bring one up.
  if (!onEditButtonClick) return textField;
  // Enabled for exactly one edited instance: with two, the button is shown but can't be clicked.
  const button = {
    label: t('Edit'),
    icon: <EditIcon fontSize="small" />,
    disabled: !isSingleInstance,
    // Wrapped so that the field's handler doesn't receive the click event as an argument.
    onClick: () => onEditButtonClick(),
  };
  // A menu template turns the button into a split one, with the same label, icon, click handler
  // and disabled state.
  return (
    <TextFieldWithButtonRow
      renderTextField={() => textField}
      renderButton={(style) =>
        onEditButtonBuildMenuTemplate ? (
          <RaisedButtonWithSplitMenu
            {...button}
            style={style}
            buildMenuTemplate={onEditButtonBuildMenuTemplate}
          />
        ) : (
          <RaisedButton {...button} style={style} primary />
        )
      }
    />
  );
}
