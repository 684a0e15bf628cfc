import { styled } from '@mui/material/styles';
import { type ReactNode, useState } from 'react';
import { CompactTextField, type CompactTextFieldProps } from './CompactTextField';
import { compactError } from './internal/styles';

interface CompactSemiControlledTextFieldProps
  extends Omit<CompactTextFieldProps, 'value' | 'onChange' | 'onFocus'> {
  value: string;
  onChange: (text: string) => void;
  /** Reports one change for each edit instead of one for each key. */
  commitOnBlur?: boolean;
  errorText?: ReactNode;
  onFocus?: () => void;
}

const Container = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  flex: 1,
  minWidth: 0,
  '& > .error': compactError,
});

/** A compact field that keeps its text in local state while focused. */
export function CompactSemiControlledTextField(props: CompactSemiControlledTextFieldProps) {
  const { value, onChange, commitOnBlur, errorText, onFocus, onBlur, ...fieldProps } = props;
  /** Null while not focused. */
  const [typedText, setTypedText] = useState<string | null>(null);
  return (
    <Container className="container">
      <CompactTextField
        {...fieldProps}
        value={typedText ?? value}
        onFocus={() => {
          setTypedText(value);
          onFocus?.();
        }}
        onChange={(text, reason) => {
          // Dragging the icon changes the number without focusing the field.
          if (reason === 'keyInput' || typedText !== null) setTypedText(text);
          if (!commitOnBlur || (reason === 'iconControl' && typedText === null)) onChange(text);
        }}
        onKeyDown={(event) => {
          const text = event.currentTarget.value;
          if (commitOnBlur && event.key === 'Enter' && !event.nativeEvent.isComposing && text !== value) {
            onChange(text);
            // Shows what was stored, which may differ from what was typed.
            setTypedText(null);
          }
          props.onKeyDown?.(event);
        }}
        onBlur={(event) => {
          const text = event.currentTarget.value;
          if (text !== value) onChange(text);
          setTypedText(null);
          onBlur?.(event);
        }}
      />
      {errorText && <div className="error">{errorText}</div>}
    </Container>
  );
}
