/** The kit's fields, reporting only actual changes. */

import type { MessageDescriptor } from '@foundation/i18n';
import { clamp } from '@foundation/numbers';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import {
  SemiControlledTextField,
  type SemiControlledTextFieldProps,
} from '@ui/fields/SemiControlledTextField';
import { parseFiniteNumber } from './schema/fieldValues';

/** Text fields also report when they lose the focus, which is no change. */
export const TextValueField = ({ onChange, ...props }: SemiControlledTextFieldProps) => (
  <SemiControlledTextField {...props} onChange={(text) => text !== props.value && onChange(text)} />
);

interface FieldProps<Value> {
  id?: string;
  label: string;
  /** Markdown. */
  note?: string;
  value: Value;
  onChange(value: Value): void;
  disabled?: boolean;
}

interface NumberFieldProps extends FieldProps<number> {
  /**
   * `NumberField` takes 0 when this is left out, so a field that accepts negative numbers must
   * pass its own minimum.
   */
  min?: number;
  max?: number;
  step?: number;
  isInteger?: boolean;
  errorText?: string;
}

/** A text that is no number counts as 0, and every number is brought into the range. */
export function NumberField({
  label,
  note,
  value,
  onChange,
  isInteger,
  min = 0,
  max = Infinity,
  ...field
}: NumberFieldProps) {
  // `min`, `max` and `isInteger` are taken out of `field`, so the input doesn't receive them: the
  // range is applied only in `onChange`.
  return (
    <SemiControlledTextField
      {...field}
      type="number"
      fullWidth
      floatingLabelText={label}
      helperMarkdownText={note}
      value={String(value)}
      onChange={(text) => {
        const typed = parseFiniteNumber(text) ?? 0;
        // Truncation comes before the range, so a fractional bound can still give a fraction: 0.9
        // with a `min` of 0.5 becomes 0, then 0.5.
        const number = clamp(isInteger ? Math.trunc(typed) : typed, min, max);
        // Compared after the correction: typing 15 when the value is 10 and `max` is 10 reports
        // nothing.
        if (number !== value) onChange(number);
      }}
    />
  );
}

interface ChoiceFieldProps extends FieldProps<string> {
  /** The labels, by value. */
  choices: Record<string, MessageDescriptor>;
}

/**
 * Choosing the current option again reports nothing. Options follow the key order of `choices`,
 * where JavaScript puts integer-like keys first, ascending: b, 10, 2 are listed as 2, 10, b.
 */
export const ChoiceField = ({ label, note, choices, onChange, ...field }: ChoiceFieldProps) => (
  <SelectField
    {...field}
    fullWidth
    floatingLabelText={label}
    helperMarkdownText={note}
    onChange={(_event, _index, value) => value !== field.value && onChange(value)}
  >
    {Object.entries(choices).map(([value, text]) => (
      <SelectOption key={value} value={value} label={text} />
    ))}
  </SelectField>
);

/**
 * Unlike the other fields, it passes on what the checkbox reports without comparing it with
 * `value`.
 */
export const FlagField = ({ label, value, onChange, disabled }: FieldProps<boolean>) => (
  <Checkbox
    label={label}
    checked={value}
    disabled={disabled}
    onCheck={(_event, isChecked) => onChange(isChecked)}
  />
);
