import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { isOfInputMethod } from '@runtime/pages/inputMethods';
import { type KeyboardEvent, type SyntheticEvent, useEffect, useRef, useState } from 'react';
import { isCancelKey, isValidateKey } from '../keyboard/keys';

interface InlineRenameInputProps {
  initialValue: string;
  maxLength?: number;
  onEndRenaming: (name: string) => void;
  /** Called when the input unmounts. */
  onBlur?: () => void;
  onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => void;
}

const Container = styled('div')({
  display: 'flex',
  flex: 1,
  minWidth: 0,
  '& > .input': {
    width: '100%',
    minWidth: 0,
    boxSizing: 'border-box',
    padding: '2px 6px',
    border: '1px solid var(--theme-text-field-active-border-color)',
    borderRadius: 4,
    outline: 'none',
    font: 'inherit',
    color: 'var(--theme-text-default-color)',
    backgroundColor: 'var(--theme-text-field-default-background-color)',
  },
});

const stopPropagation = (event: SyntheticEvent) => event.stopPropagation();

/** Renames a list item in place. */
export function InlineRenameInput({
  initialValue,
  maxLength,
  onEndRenaming,
  onBlur,
  onKeyDown,
}: InlineRenameInputProps) {
  /** Null until the user types: the field then still follows a name that changes elsewhere. */
  const [typedName, setTypedName] = useState<string | null>(null);
  const input = useRef<HTMLInputElement>(null);
  const hasEnded = useRef(false);
  /**
   * Whether the key that is down was meant for the name: not the Enter that chose "Rename" in a menu, nor one that ends
   * an IME composition.
   */
  const isOwnKey = useRef(false);

  const end = (finalName: string) => {
    // Removing a focused input fires another blur event.
    if (hasEnded.current) return;
    hasEnded.current = true;
    onEndRenaming(finalName);
  };

  useEffect(() => {
    if (typedName !== null) return;
    // A menu that closes now still gives the focus back to what opened it.
    const timer = setTimeout(() => {
      input.current?.focus();
      input.current?.select();
    });
    return () => clearTimeout(timer);
  }, [initialValue, typedName]);
  useEffect(() => onBlur, [onBlur]);

  return (
    <Container className="container">
      <input
        ref={input}
        className="input"
        type="text"
        aria-label={t('New name')}
        spellCheck={false}
        maxLength={maxLength}
        value={typedName ?? initialValue}
        onChange={(event) => setTypedName(event.target.value)}
        onClick={stopPropagation}
        onDoubleClick={stopPropagation}
        onContextMenu={stopPropagation}
        onBlur={(event) => end(event.currentTarget.value)}
        onKeyDown={(event) => {
          isOwnKey.current = !isOfInputMethod(event);
          onKeyDown?.(event);
        }}
        onKeyUp={(event) => {
          if (!isOwnKey.current) return;
          if (isCancelKey(event)) {
            event.preventDefault();
            end(initialValue);
          } else if (isValidateKey(event)) end(event.currentTarget.value);
        }}
      />
    </Container>
  );
}
