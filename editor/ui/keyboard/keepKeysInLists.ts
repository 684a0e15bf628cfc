/**
 * While the list of a native select is open, its options have the focus. Their keys aren't meant for what is around the
 * select: Escape would also close the dialog, and letters, which find options, would be shortcuts. Returns the undo.
 */
export function keepKeysInLists(area: Window): () => void {
  const stop = (press: KeyboardEvent) => {
    if ((press.target as Partial<Element>).localName === 'option') press.stopImmediatePropagation();
  };
  const types = ['keydown', 'keyup'] as const;
  for (const type of types) area.addEventListener(type, stop, { capture: true });
  return () => {
    for (const type of types) area.removeEventListener(type, stop, { capture: true });
  };
}
