/** Whoever adds something goes on typing there: the field is the last of its kind, as soon as it is drawn. */
export const focusLast = (container: Element, selector: string): void =>
  void requestAnimationFrame(() =>
    [...container.querySelectorAll<HTMLElement>(selector)].at(-1)?.focus({ preventScroll: true }),
  );
