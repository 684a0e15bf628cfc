/** Fields for the configurations that have a getter and a setter for each value. */
import { parseFiniteNumber } from '@editor/properties/schema/fieldValues';
import { TextValueField } from '@editor/properties/valueFields';
import { rgbColorToRgbString, rgbStringToRgbColor } from '@foundation/colors';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { ColorField } from '@ui/fields/ColorField';
import type { ObjectEditorProps } from './ObjectEditorProps';

/** Returns the function that runs a change of the configuration, reports it and renders the editor again. */
export function useConfigurationEdit({ onObjectUpdated }: Pick<ObjectEditorProps, 'onObjectUpdated'>) {
  const forceUpdate = useForceUpdate();
  return (change: () => void) => {
    change();
    onObjectUpdated?.();
    forceUpdate();
  };
}

interface NumberFieldProps {
  label: string;
  value: number;
  /** Receives 0 for a text that is not a number. */
  onChange(value: number): void;
  allowDecimals?: boolean;
  commitOnBlur?: boolean;
  id?: string;
}

export function NumberField({ label, value, onChange, allowDecimals, ...props }: NumberFieldProps) {
  return (
    <TextValueField
      {...props}
      type="number"
      fullWidth
      floatingLabelText={label}
      value={String(value)}
      onChange={(text) => {
        const number = parseFiniteNumber(text) ?? 0;
        onChange(allowDecimals ? number : Math.trunc(number));
      }}
    />
  );
}

interface RgbFieldProps {
  label: string;
  value: string;
  /** Only called for another valid color, as "R;G;B". */
  onChange(color: string): void;
}

export const RgbField = ({ label, value, onChange }: RgbFieldProps) => (
  <ColorField
    disableAlpha
    fullWidth
    floatingLabelText={label}
    color={value}
    onChange={(text) => {
      const color = rgbStringToRgbColor(text);
      if (color && text !== value) onChange(rgbColorToRgbString(color));
    }}
  />
);
