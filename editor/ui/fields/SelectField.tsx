/*
 * Renders a native select inside the Material UI text field frame. The value and the option
 * elements go through getShownSelection, whose result decides what the select holds, which options
 * it lists and which hint names it when there is no label. A change leaves through onChange as a
 * string, even if the value came in as a number. One ref to the select element serves the focus
 * handle, the typed-value hook and the click on the label.
 */
import type { MessageDescriptor } from '@foundation/i18n';
import MuiTextField from '@mui/material/TextField';
import {
  type CSSProperties,
  type FocusEvent,
  type ReactNode,
  type Ref,
  type SyntheticEvent,
  useId,
  useImperativeHandle,
  useRef,
} from 'react';
import { ExpandedIcon } from '../icons/icons';
import { getFieldHelperText } from './getFieldHelperText';
import { getShownSelection } from './getShownSelection';
import { getTextFieldVariantProps } from './textFieldVariantProps';
import { useTypedValues } from './useTypedValues';

export interface SelectFieldHandle {
  focus: () => void;
}

export interface SelectFieldProps {
  value: string | number;
  /** The index is always -1: only the value is meaningful. */
  onChange?: (event: SyntheticEvent, index: number, value: string) => void;
  /** `SelectOption` elements, or null. */
  children: ReactNode;
  floatingLabelText?: ReactNode;
  helperMarkdownText?: string | null;
  errorText?: ReactNode;
  /** Shown while the value is none of the options. */
  translatableHintText?: MessageDescriptor;
  margin?: 'none' | 'dense';
  disabled?: boolean;
  fullWidth?: boolean;
  id?: string;
  onFocus?: (event: FocusEvent<HTMLElement>) => void;
  onBlur?: () => void;
  inputStyle?: CSSProperties;
  disableUnderline?: boolean;
  style?: CSSProperties;
  textAlign?: 'left' | 'center' | 'right';
  stopPropagationOnClick?: boolean;
  /** Typing finds options by their values, too. */
  hasTypedValues?: boolean;
  ref?: Ref<SelectFieldHandle>;
}

export function SelectField(props: SelectFieldProps) {
  const select = useRef<HTMLSelectElement>(null);
  // The ref is read when focus is called, not when the handle is made, so a call without a mounted
  // select does nothing.
  useImperativeHandle(props.ref, () => ({ focus: () => select.current?.focus() }));
  useTypedValues(select, Boolean(props.hasTypedValues));
  const labelId = useId();
  const { value, options, hint } = getShownSelection(props.value, props.children, props.translatableHintText);

  return (
    <MuiTextField
      {...getTextFieldVariantProps(props)}
      select
      inputRef={select}
      color="secondary"
      value={value}
      onChange={(event) => props.onChange?.(event, -1, event.target.value)}
      label={props.floatingLabelText}
      error={Boolean(props.errorText)}
      helperText={getFieldHelperText(props.errorText, props.helperMarkdownText)}
      disabled={props.disabled}
      fullWidth={props.fullWidth}
      id={props.id}
      onClick={props.stopPropagationOnClick ? (event) => event.stopPropagation() : undefined}
      onFocus={props.onFocus}
      onBlur={props.onBlur}
      style={props.style}
      slotProps={{
        select: { native: true, IconComponent: ExpandedIcon },
        input: { disableUnderline: props.disableUnderline },
        inputLabel: {
          id: labelId,
          // A label normally leads to whatever element carries the field's id, which may occur
          // more than once in the page. Preventing the default stops that jump, and the ref then
          // focuses this very select. The accessible name avoids the id for the same reason: it
          // goes through aria-labelledby and the generated labelId.
          onClick: (event: SyntheticEvent) => {
            event.preventDefault();
            select.current?.focus();
          },
          shrink: true,
        },
        htmlInput: {
          'aria-labelledby': props.floatingLabelText ? labelId : undefined,
          'aria-label': props.floatingLabelText ? undefined : hint,
          style: { textAlignLast: props.textAlign ?? 'left', cursor: 'default', ...props.inputStyle },
        },
      }}
    >
      {options}
    </MuiTextField>
  );
}
