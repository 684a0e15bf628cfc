import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';

const smallestSize = 1;
const largestSize = 9999;

interface CustomSizeFieldProps {
  label: string;
  /** Null while nothing, or no number, is typed. */
  value: number | null;
  defaultValue: number;
  onChange: (value: number | null) => void;
  disabled?: boolean;
}

/** In pixels. */
export const CustomSizeField = ({ label, value, defaultValue, onChange, disabled }: CustomSizeFieldProps) => (
  <SemiControlledTextField
    type="number"
    margin="none"
    floatingLabelText={label}
    min={0}
    max={largestSize}
    step={10}
    value={String(value ?? '')}
    disabled={disabled}
    style={{ width: 64 }}
    onChange={(text) => {
      const number = Number.parseInt(text, 10);
      onChange(Number.isNaN(number) ? null : number);
    }}
    onBlur={() => onChange(Math.min(Math.max(value ?? defaultValue, smallestSize), largestSize))}
  />
);
