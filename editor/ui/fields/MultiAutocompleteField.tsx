import { i18n, type MessageDescriptor, t } from '@foundation/i18n';
import Autocomplete from '@mui/material/Autocomplete';
import TextField from '@mui/material/TextField';
import { type ReactNode, useContext } from 'react';
import { ExpandedIcon } from '../icons/icons';
import { PortalContainerContext } from '../window/PortalContainerContext';

export interface MultiAutocompleteOption {
  text: string;
  /** Its identity. */
  value: string;
  /** Shown, but can't be chosen. */
  disabled?: boolean;
}

interface MultiAutocompleteFieldProps {
  value: MultiAutocompleteOption[];
  onChange(options: MultiAutocompleteOption[]): void;
  dataSource: MultiAutocompleteOption[];
  /** How many can be chosen. */
  optionsLimit?: number;
  inputValue: string;
  /** Only called for what the user types. */
  onInputChange(text: string): void;
  loading?: boolean;
  disabled?: boolean;
  error?: string | null;
  helperText?: ReactNode;
  hintText?: MessageDescriptor;
  floatingLabelText?: ReactNode;
  /** For names, which browsers must not translate. */
  disableAutoTranslate?: boolean;
}

/** Several choices, as chips in the order in which they were made. */
export function MultiAutocompleteField(props: MultiAutocompleteFieldProps) {
  const { optionsLimit = Number.POSITIVE_INFINITY } = props;
  const container = useContext(PortalContainerContext);
  const translate = props.disableAutoTranslate ? 'no' : undefined;
  return (
    <Autocomplete
      multiple
      fullWidth
      value={props.value}
      options={props.dataSource}
      inputValue={props.inputValue}
      loading={props.loading}
      disabled={props.disabled}
      popupIcon={<ExpandedIcon style={{ fontSize: 18 }} />}
      loadingText={t('Loading...')}
      noOptionsText={t('No options')}
      getOptionKey={({ value }) => value}
      getOptionLabel={({ text }) => text}
      isOptionEqualToValue={(one, other) => one.value === other.value}
      getOptionDisabled={(option) =>
        !!option.disabled ||
        props.value.length >= optionsLimit ||
        props.value.some(({ value }) => value === option.value)
      }
      onChange={(_event, options) => props.onChange(options)}
      onInputChange={(_event, text, reason) => reason === 'input' && props.onInputChange(text)}
      slotProps={{ popper: { container }, listbox: { translate }, chip: { translate, size: 'small' } }}
      renderInput={(inputProps) => (
        <TextField
          {...inputProps}
          variant="filled"
          color="secondary"
          label={props.floatingLabelText}
          placeholder={props.hintText && i18n._(props.hintText)}
          error={!!props.error}
          helperText={props.error || props.helperText}
        />
      )}
    />
  );
}
