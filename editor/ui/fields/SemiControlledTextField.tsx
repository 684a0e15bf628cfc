import { type Ref, useImperativeHandle, useRef } from 'react';
import {
  type CommonTextFieldProps,
  type FieldElement,
  type FieldFocusOptions,
  TextField,
  type TextFieldHandle,
} from './TextField';
import { useTypedText } from './useTypedText';

export interface SemiControlledTextFieldHandle {
  focus: (options?: FieldFocusOptions) => void;
  getInputNode: () => FieldElement | null;
  forceSetSelection: (start: number, end: number) => void;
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

/** A text field that keeps what is typed in local state until it loses the focus. */
export function SemiControlledTextField(props: SemiControlledTextFieldProps) {
  const { value, onChange, commitOnBlur, ref, type = 'text', onBlur, ...fieldProps } = props;
  // An untouched field follows its value, and has nothing to report.
  const { typedText, setTypedText, isMultiline } = useTypedText(value);
  const field = useRef<TextFieldHandle>(null);

  useImperativeHandle(ref, () => ({
    focus: (options) => field.current?.focus(options),
    getInputNode: () => field.current?.getInputNode() ?? null,
    forceSetSelection: (start, end) => field.current?.getInputNode()?.setSelectionRange(start, end),
    getFieldWidth: () => field.current?.getFieldWidth() ?? null,
    getCaretPosition: () => field.current?.getCaretPosition() ?? null,
  }));

  return (
    <TextField
      {...fieldProps}
      ref={field}
      type={type}
      multiline={props.multiline || isMultiline}
      value={typedText ?? value}
      onChange={(_event, text) => {
        setTypedText(text);
        if (!commitOnBlur) onChange(text);
      }}
      onBlur={(event) => {
        if (typedText !== null) onChange(event.currentTarget.value);
        setTypedText(null);
        onBlur?.(event);
      }}
    />
  );
}
