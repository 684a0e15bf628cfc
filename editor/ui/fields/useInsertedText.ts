import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { removeDigitGroups, toPlainNumber } from '@foundation/numbers';
import { type RefObject, useEffect } from 'react';

/** Inserts what is typed or pasted into a field as `convert` returns it. */
export function useInsertedText(
  input: RefObject<HTMLElement | null>,
  convert: (inserted: string) => string,
): void {
  const latestConvert = useLatestRef(convert);
  useEffect(() => {
    const element = input.current;
    const insert = (event: InputEvent) => {
      // What an input method is still composing would be inserted twice.
      if (!event.cancelable) return;
      const text = event.data && latestConvert.current(event.data);
      if (!text || text === event.data) return;
      event.preventDefault();
      element?.ownerDocument.execCommand('insertText', false, text);
    };
    element?.addEventListener('beforeinput', insert);
    return () => element?.removeEventListener('beforeinput', insert);
  }, [input, latestConvert]);
}

/** For inputs of the type "number": the browser drops commas that don't belong to its language, and "0,5" becomes 5. */
export const useInsertedNumber = (input: RefObject<HTMLElement | null>, type: string | undefined): void =>
  useInsertedText(input, (text) => (type === 'number' ? toPlainNumber(removeDigitGroups(text)) : text));
