/*
 * Picks the compact control that fits a field's value type and connects it to the form.
 * `describeField` supplies the label, the disabled state and whether the instances differ;
 * `getFieldValue` supplies what to show; most edits go out through `writeValue`. Small local
 * helpers settle what several types share: the labeled row, the choice list and the icon at the
 * end of the input. Differing instances mostly appear as an empty value with a placeholder, so
 * that no single instance's value passes for the common one.
 */
import { CompactResourceSelectorWithThumbnail } from '@editor/pickers/resources/CompactResourceSelectorWithThumbnail';
import { msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactBitmaskField } from '@ui/compactFields/CompactBitmaskField';
import { CompactColorField } from '@ui/compactFields/CompactColorField';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import { CompactTextAreaField } from '@ui/compactFields/CompactTextAreaField';
import { CompactToggleField } from '@ui/compactFields/CompactToggleField';
import type { ReactNode } from 'react';
import { CompactPropertiesEditorRowField } from '../compact/CompactPropertiesEditorRowField';
import { CompactSemiControlledNumberField } from '../compact/CompactSemiControlledNumberField';
import { CompactLeaderboardField } from '../leaderboards/LeaderboardField';
import { getFieldValue, parseFiniteNumber } from '../schema/fieldValues';
import type { FieldChoice } from '../schema/PropertiesEditorField';
import {
  describeField,
  type FieldProps,
  getMultipleValuesText,
  renderChoices,
  reportMissingProject,
  writeValue,
} from './form';

/** The small control of one field, with its label. */
export function CompactField<Instance>({ form, field }: FieldProps<Instance>) {
  const { instances, project } = form;
  const { isMixed, label, description, disabled } = describeField({ form, field });

  // Handled first, as it is a bare button whose label appears only in the tooltip. The next value
  // is computed once, from the value shown, and that one result is written for the whole
  // selection.
  if (field.valueType === 'enumIcon') {
    const value = getFieldValue({ instances, field });
    return (
      <IconButton
        id={field.name}
        size="small"
        tooltip={msg('{label}', { label })}
        selected={field.isHighlighted?.(value)}
        disabled={disabled}
        onClick={() => writeValue(form, field, field.getNextValue(value))}
      >
        {field.renderIcon(value)}
      </IconButton>
    );
  }

  const control = { id: field.name, disabled };
  // Here `isHighlighted` receives the first instance, whereas an 'enumIcon' field passes it the
  // value.
  const labelColor = field.isHighlighted?.(form.first) ? 'primary' : 'secondary';
  const labels = { label, markdownDescription: description, labelColor } as const;
  const multipleValues = getMultipleValuesText();
  // Undefined unless the instances differ, a fact that `renderSelect` and the leaderboard case
  // rely on.
  const placeholder = isMixed ? multipleValues : undefined;
  const leftIcon = { renderLeftIcon: field.renderLeftIcon, leftIconTooltip: label };

  const inRow = (content: ReactNode) => <CompactPropertiesEditorRowField {...labels} field={content} />;
  // A field with its own left icon or a hidden label takes the full width, without the label
  // column.
  const inRowUnlessIcon = (content: ReactNode) =>
    field.renderLeftIcon || field.hideLabel ? content : inRow(content);

  // The icon comes from the first instance that offers one, but a click runs the handler through
  // `form.change`, not for that instance alone.
  const getEndAdornment = () => ({
    renderEndAdornmentOnHover: findFirst(instances, (instance) => field.getEndAdornmentIcon?.(instance)),
    onClickEndAdornment:
      field.onClickEndAdornment &&
      (() => form.change(field, (instance) => field.onClickEndAdornment?.(instance))),
  });

  // A select needs an option that matches its value, so differing instances add a "multiple
  // values" option at the top. Choosing that option writes nothing. When the instances agree,
  // `placeholder` is undefined and every real choice gets through.
  const renderSelect = (choices: FieldChoice[], value: string, onChoose: (value: string) => void) =>
    inRowUnlessIcon(
      <CompactSelectField
        {...control}
        {...leftIcon}
        aria-label={label}
        value={isMixed ? multipleValues : value}
        onChange={(chosen) => chosen !== placeholder && onChoose(chosen)}
      >
        {renderChoices(
          isMixed
            ? [{ value: multipleValues, label: multipleValues, labelIsUserDefined: true }, ...choices]
            : choices,
        )}
      </CompactSelectField>,
    );

  if (field.valueType === 'boolean')
    return (
      <CompactToggleField
        {...control}
        {...labels}
        fullWidth
        checked={!!getFieldValue({ instances, field })}
        onCheck={(isChecked) => writeValue(form, field, isChecked)}
      />
    );

  // Differing instances are shown as 0, that is, with no bit set. A field that doesn't give its
  // number of bits gets 8.
  if (field.valueType === 'bitmask')
    return (
      <CompactBitmaskField
        {...control}
        {...labels}
        value={(!isMixed && getFieldValue({ instances, field })) || 0}
        firstBit={field.firstBit}
        bitCount={field.bitCount ?? 8}
        onChange={(value) => writeValue(form, field, value)}
      />
    );

  if (field.valueType === 'number') {
    const value = getFieldValue({ instances, field });
    // The select works with text, so numbers are converted both ways: 3 is matched against the
    // choice "3", and choosing "3" writes 3. Text that isn't a finite number is written as 0.
    if (field.getChoices)
      return renderSelect(field.getChoices(), String(value), (text) =>
        writeValue(form, field, parseFiniteNumber(text) ?? 0),
      );
    // The number field accepts an empty string as its sign that the instances differ, and shows
    // the placeholder then.
    return inRowUnlessIcon(
      <CompactSemiControlledNumberField
        {...control}
        {...leftIcon}
        {...getEndAdornment()}
        useLeftIconAsNumberControl
        value={isMixed ? '' : value}
        placeholder={placeholder}
        canBeUnlimitedUsingMinus1={field.canBeUnlimitedUsingMinus1}
        getDisplayedValueFromValue={field.getDisplayedValueFromValue}
        getValueFromDisplayedValue={field.getValueFromDisplayedValue}
        onChange={(number) => writeValue(form, field, number)}
      />,
    );
  }

  // Booleans, bitmasks, numbers and icons have returned by now, so the value is text from here on.
  const value = isMixed ? '' : getFieldValue({ instances, field });
  const onChange = (text: string) => writeValue(form, field, text);
  switch (field.valueType) {
    // An empty color is ignored while the instances differ, since the field is then empty anyway
    // and passing that on would wipe their separate colors. When they agree, emptying the field
    // does clear the color.
    case 'color':
      return inRow(
        <CompactColorField
          {...control}
          disableAlpha
          color={value}
          placeholder={placeholder}
          onChange={(color) => (color || !isMixed) && onChange(color)}
        />,
      );
    case 'multilinestring':
      return (
        <CompactTextAreaField
          {...control}
          {...labels}
          value={value}
          placeholder={isMixed ? msg('(Multiple values)') : undefined}
          onChange={onChange}
        />
      );
    // The selector can't work without a project, so its absence is reported instead of drawing an
    // unusable control.
    case 'resource':
      if (!project) return reportMissingProject();
      return inRow(
        <CompactResourceSelectorWithThumbnail
          {...control}
          project={project}
          resourceKind={field.resourceKind}
          resourceName={value}
          placeholder={placeholder}
          onChange={onChange}
        />,
      );
    // Without a project this field shows nothing. The text for multiple values is passed as the
    // value itself here, not as a placeholder.
    case 'leaderboardId':
      return (
        project &&
        inRow(
          <CompactLeaderboardField
            {...control}
            project={project}
            value={placeholder ?? value}
            onChange={onChange}
          />,
        )
      );
    // Other text types become a select if they offer choices, and a text input if not.
    default:
      if (field.getChoices) return renderSelect(field.getChoices(), value, onChange);
      return inRowUnlessIcon(
        <CompactSemiControlledTextField
          {...control}
          {...leftIcon}
          {...getEndAdornment()}
          value={value}
          placeholder={placeholder}
          onChange={onChange}
        />,
      );
  }
}

/**
 * Skips any falsy result, not just null, and stops calling `get` at the first hit. An empty list
 * gives undefined.
 */
function findFirst<Item, Result>(items: readonly Item[], get: (item: Item) => Result | null | undefined) {
  for (const item of items) {
    const result = get(item);
    if (result) return result;
  }
  return undefined;
}
