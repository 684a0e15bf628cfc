/*
 * A multi-line input with an optional label above and an optional error text below. The text
 * belongs to the parent: each edit goes to onChange and comes back as value. The one state kept
 * here is whether the field has been left, which decides how the error text is coloured.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { type ReactNode, useState } from 'react';
import { isSubmitKey } from '../keyboard/keys';
import { CompactLabel, type CompactLabelProps } from './internal/CompactLabel';
import { compactBox, compactError, compactInput, compactStates, joinClasses } from './internal/styles';
import { useGeneratedId } from './internal/useGeneratedId';

interface CompactTextAreaFieldProps extends Partial<CompactLabelProps> {
  /**
   * Null shows as an empty field, but edits report strings, so clearing the text gives '' and not
   * null.
   */
  value: string | null;
  onChange: (text: string) => void;
  id?: string;
  disabled?: boolean;
  /**
   * Styles the field only. The error text shows whenever it is given, whether or not this is set.
   */
  errored?: boolean;
  placeholder?: MessageDescriptor;
  rows?: number;
  /**
   * The browser applies this limit to what the user enters; a longer value from props is not cut.
   */
  maxLength?: number;
  /**
   * Gets no text, so the parent must submit what the last onChange gave it.
   */
  onSubmit?: () => void;
  errorText?: ReactNode;
  onFocus?: () => void;
}

/**
 * Being a label element, it names the nested textarea and focuses it when the label text is
 * clicked, without relying on matching ids.
 */
const Container = styled('label')({
  display: 'flex',
  flexDirection: 'column',
  gap: 4,
  flex: 1,
  minWidth: 0,
  ...compactStates,
  '& > .compactTextAreaField': compactBox,
  '& > .compactTextAreaField > textarea': { ...compactInput, padding: '4px 7px', resize: 'vertical' },
  '& > .error': compactError,
  '& > .awaited': { color: 'var(--theme-text-secondary-color)' },
});

export function CompactTextAreaField(props: CompactTextAreaFieldProps) {
  const { label, markdownDescription, labelColor, disabled, errored, placeholder, onSubmit, errorText } =
    props;
  const id = useGeneratedId(props.id);
  // Set by the first blur and not reset while mounted. Until then an empty field shows its error
  // text in the secondary colour; afterwards, or once there is a value, in the error style.
  const [wasLeft, setWasLeft] = useState(false);
  // What is still to be typed is no mistake yet.
  const isAwaited = !props.value && !wasLeft;
  return (
    <Container className={joinClasses('container', disabled && 'disabled', errored && 'errored')}>
      {label && (
        <CompactLabel label={label} markdownDescription={markdownDescription} labelColor={labelColor} />
      )}
      <div className="compactTextAreaField">
        <textarea
          id={id}
          spellCheck={false}
          disabled={disabled}
          rows={props.rows ?? 3}
          maxLength={props.maxLength}
          placeholder={placeholder && i18n._(placeholder)}
          value={props.value ?? ''}
          onChange={(event) => props.onChange(event.target.value)}
          onFocus={() => props.onFocus?.()}
          onBlur={() => setWasLeft(true)}
          onKeyDown={(event) => {
            if (onSubmit && isSubmitKey(event)) onSubmit();
          }}
        />
      </div>
      {errorText && <div className={joinClasses('error', isAwaited && 'awaited')}>{errorText}</div>}
    </Container>
  );
}
