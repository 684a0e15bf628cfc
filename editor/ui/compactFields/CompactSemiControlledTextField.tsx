import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useTypedText } from '../fields/useTypedText';
import { isValidateKey } from '../keyboard/keys';
import { CompactTextField, type CompactTextFieldProps } from './CompactTextField';
import { compactError } from './internal/styles';

interface CompactSemiControlledTextFieldProps
  extends Omit<CompactTextFieldProps, 'value' | 'onChange' | 'multiline'> {
  value: string;
  onChange: (text: string) => void;
  /** Reports one change for each edit instead of one for each key. */
  commitOnBlur?: boolean;
  errorText?: ReactNode;
}

const Container = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  flex: 1,
  minWidth: 0,
  '& > .error': compactError,
});

/** A compact field that keeps what is typed in local state until it loses the focus. */
export function CompactSemiControlledTextField(props: CompactSemiControlledTextFieldProps) {
  const { value, onChange, commitOnBlur, errorText, onBlur, ...fieldProps } = props;
  const { typedText, setTypedText, isMultiline } = useTypedText(value);
  return (
    <Container className="container">
      <CompactTextField
        {...fieldProps}
        multiline={isMultiline}
        value={typedText ?? value}
        onChange={(text, reason) => {
          // Dragging the icon changes the number without focusing the field.
          if (reason === 'keyInput' || typedText !== null) setTypedText(text);
          if (!commitOnBlur || (reason === 'iconControl' && typedText === null)) onChange(text);
        }}
        onKeyDown={(event) => {
          const text = event.currentTarget.value;
          if (commitOnBlur && !isMultiline && isValidateKey(event) && text !== value) {
            onChange(text);
            // Shows what was stored, which may differ from what was typed.
            setTypedText(null);
          }
          props.onKeyDown?.(event);
        }}
        onBlur={(event) => {
          const text = event.currentTarget.value;
          if (typedText !== null && text !== value) onChange(text);
          setTypedText(null);
          onBlur?.(event);
        }}
      />
      {errorText && <div className="error">{errorText}</div>}
    </Container>
  );
}
