import { useLatestRef } from '@foundation/hooks/useLatestRef';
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
