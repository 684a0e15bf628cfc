/*
 * Holds the state of the economy forms and adapts the shared input components to them. useForm
 * keeps all fields in one object, and the inputs pass plain values to onChange without the event,
 * so a dialog can feed them straight into change.
 */
import type { EconomyValue } from '@editor/platform/economyRecords';
import { t } from '@foundation/i18n';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { TextField } from '@ui/fields/TextField';
import { useState } from 'react';
import { valueDisplayName } from '../nameKeys';

/** What is in the fields of a form, and how one of them changes. */
export function useForm<Fields extends object>(initialFields: () => Fields) {
  // React uses initialFields only to initialise the state, so later changes of the props it reads
  // do not overwrite what the user typed.
  const [fields, setFields] = useState(initialFields);
  // Merging into the current state rather than the rendered one keeps two changes made before the
  // next render from undoing each other.
  const change = (changes: Partial<Fields>) => setFields((current) => ({ ...current, ...changes }));
  return { fields, change };
}

interface TextInputProps {
  id: string;
  label: string;
  value: string;
  maxLength: number;
  problem?: string | false;
  disabled?: boolean;
  autoFocus?: boolean;
  onChange(value: string): void;
}
export const TextInput = ({ label, problem, autoFocus, onChange, ...props }: TextInputProps) => (
  <TextField
    {...props}
    fullWidth
    autoFocus={autoFocus ? 'desktop' : undefined}
    floatingLabelText={label}
    errorText={problem}
    onChange={(_, value) => onChange(value)}
  />
);

interface ChoiceProps<Value extends string> {
  id: string;
  label: string;
  /**
   * Wider than Value because a form can hold an empty string when there is nothing to choose.
   */
  value: string;
  options: readonly { value: Value; label: string }[];
  disabled?: boolean;
  onChange(value: Value): void;
}
/**
 * The cast relies on the select returning the value of one of the given options.
 */
export const Choice = <Value extends string>({ label, options, onChange, ...props }: ChoiceProps<Value>) => (
  <SelectField
    {...props}
    fullWidth
    floatingLabelText={label}
    onChange={(_, __, value) => onChange(value as Value)}
  >
    {options.map((option) => (
      <SelectOption key={option.value} {...option} shouldNotTranslate />
    ))}
  </SelectField>
);

/**
 * The option's value is the key that gets saved; the display name is only for reading.
 */
export const listValueOptions = (values: readonly EconomyValue[]): ChoiceProps<string>['options'] =>
  values.map(({ currency, claimable }) => {
    const name = valueDisplayName(currency);
    return { value: currency, label: claimable ? t('{name} (can be withdrawn)', { name }) : name };
  });

interface CheckProps {
  id: string;
  label: string;
  checked: boolean;
  disabled?: boolean;
  onChange(isChecked: boolean): void;
}
export const Check = ({ onChange, ...props }: CheckProps) => (
  <Checkbox {...props} onCheck={(_, isChecked) => onChange(isChecked)} />
);
