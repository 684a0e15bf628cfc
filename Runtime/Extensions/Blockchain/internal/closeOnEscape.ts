import { isOfInputMethod } from '@runtime/pages/inputMethods';

/** Returns the function that stops listening. The game doesn't see the key. */
export function closeOnEscape(close: () => void): () => void {
  const onKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || isOfInputMethod(event)) return;
    event.stopPropagation();
    close();
  };
  addEventListener('keydown', onKey, true);
  return () => removeEventListener('keydown', onKey, true);
}
