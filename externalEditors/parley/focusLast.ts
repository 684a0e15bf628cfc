import { flushSync } from 'react-dom';

/** Focuses the last field of a kind, so that the user can type in what was just added. */
export function focusLast(container: Element, selector: string): void {
  // Not only in the next frame: the user may have gone on by then.
  flushSync(() => {});
  [...container.querySelectorAll<HTMLElement>(selector)].at(-1)?.focus({ preventScroll: true });
}
