/*
 * An input that holds its own draft while the user types and shows the value of its owner
 * otherwise. The draft goes to onCommit on Enter or blur, and with commitsEveryKey also at each
 * change.
 */
import { numberInputProps, useNumberInput } from '@ui/fields/useNumberInput';
import { isCancelKey, isValidateKey } from '@ui/keyboard/keys';
import { type InputHTMLAttributes, useRef, useState } from 'react';

interface InlineFieldProps extends Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange'> {
  value: string;
  /**
   * The reason is 'change' while typing and 'blur' for a finished edit, which includes Enter.
   */
  onCommit(text: string, reason: 'change' | 'blur'): void;
  commitsEveryKey: boolean;
}

/** A borderless field of a row. It keeps what is typed until Enter or blur; Escape drops it. */
export function InlineField({ value, onCommit, commitsEveryKey, ...inputProps }: InlineFieldProps) {
  // Null means that nothing was typed, while an empty string is a real edit: clearing a field that
  // shows 5 leaves it empty and commits ''.
  const [typedText, setTypedText] = useState<string | null>(null);
  const input = useRef<HTMLInputElement>(null);
  const isNumber = inputProps.type === 'number';
  useNumberInput(input, isNumber);
  const commit = () => {
    // Enter clears the draft, so the blur that follows has nothing left to commit. Afterwards the
    // field shows `value` again, whatever the owner made of the text.
    if (typedText !== null) onCommit(typedText, 'blur');
    setTypedText(null);
  };
  return (
    <input
      {...inputProps}
      {...(isNumber && numberInputProps)}
      ref={input}
      spellCheck={false}
      autoComplete="off"
      value={typedText ?? value}
      onChange={({ target }) => {
        setTypedText(target.value);
        if (commitsEveryKey) onCommit(target.value, 'change');
      }}
      onBlur={commit}
      onKeyDown={(event) => {
        if (isValidateKey(event)) commit();
        // Without a draft, Escape goes on to the dialog as usual.
        if (!isCancelKey(event) || typedText === null) return;
        // The dialog around stays open.
        event.stopPropagation();
        setTypedText(null);
      }}
    />
  );
}
