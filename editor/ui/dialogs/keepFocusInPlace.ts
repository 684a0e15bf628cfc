const focusable = 'a[href], button, input, select, textarea, [tabindex]';

const listFocusable = (area: HTMLElement): HTMLElement[] =>
  [...area.querySelectorAll<HTMLElement>(focusable)].filter(
    (element) => element.tabIndex >= 0 && !element.matches(':disabled'),
  );

/**
 * For the `ref` of an element. When what has the focus in it is removed, as with the row of a deleted item, what has
 * taken its place gets the focus. Otherwise, the keyboard would have to start over at the top.
 */
export function keepFocusInPlace(area: HTMLElement | null): (() => void) | undefined {
  if (!area) return;
  const page = area.ownerDocument;
  let focused: Element | null = null;
  let index = -1;
  const remember = () => {
    focused = page.activeElement;
    index = listFocusable(area).indexOf(focused as HTMLElement);
  };
  const observer = new MutationObserver(() => {
    if (index < 0 || focused?.isConnected || page.activeElement !== page.body) return;
    const others = listFocusable(area);
    (others[index] ?? others.at(-1))?.focus();
  });
  observer.observe(area, { childList: true, subtree: true });
  // Right before whatever a key or a click may remove.
  const events = ['focusin', 'keydown', 'click'];
  for (const type of events) area.addEventListener(type, remember, true);
  return () => {
    observer.disconnect();
    for (const type of events) area.removeEventListener(type, remember, true);
  };
}
