/**
 * While the list of a native select is open, an option has the focus, or the select itself after a click on the list's scroll
 * bar. Their keys aren't meant for what is around the select: Escape would also close the dialog, and letters, which find
 * options, would be shortcuts.
 */
export function keepKeysInLists(area: Window): void {
  area.addEventListener(
    'keydown',
    (press) => {
      // Browsers that don't know ":open" ignore it in such a list. Their own lists keep their keys.
      const isInList = (press.target as Partial<Element>).matches?.(':is(option, select:open)');
      if (isInList) press.stopImmediatePropagation();
    },
    { capture: true },
  );
}
