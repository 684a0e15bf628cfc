import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import {
  type CommonTextFieldProps,
  type FieldElement,
  type FieldFocusOptions,
  TextField,
  type TextFieldHandle,
} from './TextField';

export interface SemiControlledTextFieldHandle {
  focus: (options?: FieldFocusOptions) => void;
  isFocused: () => boolean;
  getInputNode: () => FieldElement | null;
  forceSetSelection: (start: number, end: number) => void;
  /** Replaces what is being typed. */
  forceSetValue: (text: string) => void;
  getFieldWidth: () => number | null;
  getCaretPosition: () => number | null;
}

export interface SemiControlledTextFieldProps extends CommonTextFieldProps {
  value: string;
  onChange: (text: string) => void;
  /** Reports one change for each edit instead of one for each key. */
  commitOnBlur?: boolean;
  ref?: Ref<SemiControlledTextFieldHandle>;
}

/** A text field that keeps its text in local state while focused. */
export function SemiControlledTextField(props: SemiControlledTextFieldProps) {
  const { value, onChange, commitOnBlur, ref, type = 'text', onFocus, onBlur, ...fieldProps } = props;
  /** Null while not focused. */
  const [typedText, setTypedText] = useState<string | null>(null);
  const field = useRef<TextFieldHandle>(null);

  useImperativeHandle(ref, () => ({
    focus: (options) => field.current?.focus(options),
    isFocused: () => typedText !== null,
    getInputNode: () => field.current?.getInputNode() ?? null,
    forceSetSelection: (start, end) => field.current?.getInputNode()?.setSelectionRange(start, end),
    forceSetValue: (text) => setTypedText((current) => (current === null ? null : text)),
    getFieldWidth: () => field.current?.getFieldWidth() ?? null,
    getCaretPosition: () => field.current?.getCaretPosition() ?? null,
  }));

  return (
    <TextField
      {...fieldProps}
      ref={field}
      type={type}
      value={typedText ?? value}
      onFocus={(event) => {
        setTypedText(value);
        onFocus?.(event);
      }}
      onChange={(_event, text) => {
        setTypedText(text);
        if (!commitOnBlur) onChange(text);
      }}
      onBlur={(event) => {
        onChange(event.currentTarget.value);
        setTypedText(null);
        onBlur?.(event);
      }}
    />
  );
}
