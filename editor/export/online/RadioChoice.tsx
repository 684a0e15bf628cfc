/*
 * Draws a list of string options as radio buttons whose selection belongs to the caller. The
 * current value comes in as a prop and a click only reports the new one, so the selection stays
 * where it is until the caller passes that value back.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import FormControlLabel from '@mui/material/FormControlLabel';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';

interface RadioChoiceProps<Value extends string> {
  /** For screen readers. */
  label: string;
  options: readonly { value: Value; label: MessageDescriptor; disabled?: boolean }[];
  value: Value;
  onChange(value: Value): void;
  disabled?: boolean;
}

/**
 * RadioGroup reports a plain string. The cast to Value holds because the radios take their values
 * from the options alone.
 */
export const RadioChoice = <Value extends string>({
  label,
  options,
  value,
  onChange,
  disabled,
}: RadioChoiceProps<Value>) => (
  <RadioGroup aria-label={label} value={value} onChange={(_event, value) => onChange(value as Value)}>
    {options.map((option) => (
      <FormControlLabel
        key={option.value}
        value={option.value}
        label={i18n._(option.label)}
        disabled={disabled || option.disabled}
        control={<Radio color="secondary" size="small" />}
      />
    ))}
  </RadioGroup>
);
