import { useState } from 'react';

/**
 * What is typed into a field until its owner takes it: null before that. A one-line input would drop the line breaks of
 * its text, so `isMultiline` says what the field must be. That stays as it is while the user types.
 */
export function useTypedText(value: string) {
  const [typed, setTyped] = useState<{ text: string; isMultiline: boolean } | null>(null);
  const isMultiline = typed?.isMultiline ?? /[\r\n]/.test(value);
  return {
    typedText: typed?.text ?? null,
    setTypedText: (text: string | null) => setTyped(text === null ? null : { text, isMultiline }),
    isMultiline,
  };
}
