/** Focuses the last field of a kind once it has rendered, so that the user can type in what was just added. */
export const focusLast = (container: Element, selector: string): void =>
  void requestAnimationFrame(() =>
    [...container.querySelectorAll<HTMLElement>(selector)].at(-1)?.focus({ preventScroll: true }),
  );
