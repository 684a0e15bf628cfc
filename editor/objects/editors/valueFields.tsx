/** Fields for the configurations that have a getter and a setter for each value. */
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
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
    <SemiControlledTextField
      {...props}
      type="number"
      fullWidth
      floatingLabelText={label}
      value={String(value)}
      onChange={(text) =>
        onChange((allowDecimals ? Number.parseFloat(text) : Number.parseInt(text, 10)) || 0)
      }
    />
  );
}
