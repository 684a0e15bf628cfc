/**
 * While the list of a native select is open, its options have the focus. Their keys aren't meant for what is around the
 * select: Escape would also close the dialog, and letters, which find options, would be shortcuts.
 */
export function keepKeysInLists(area: Window): void {
  area.addEventListener(
    'keydown',
    (press) => {
      if ((press.target as Element).localName === 'option') press.stopImmediatePropagation();
    },
    { capture: true },
  );
}
