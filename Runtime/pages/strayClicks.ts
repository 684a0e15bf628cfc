/** Double clicks on buttons, for all pages: some people double click everything. */

const controls = 'button, a, [role="button"], [role^="menuitem"], [role="option"], [role="tab"]';

/** Pages reuse their elements: a button that is called "Stop" now isn't the one that was "Send". */
export const getControlName = (control: Element): string =>
  control.getAttribute('aria-label') ?? control.textContent ?? '';

/**
 * Drops the second click of a double click if what is under the pointer has changed since the first one. A button that
 * is still there, like "+" or "Undo", gets each click.
 */
export function ignoreStrayClicks(area: Window | HTMLElement): void {
  let clicked: { control: Element | null; name: string } | null = null;
  const onClick = (event: Event) => {
    // Of a sequence of clicks. It is 0 for those of the keyboard.
    const { detail: number, target } = event as MouseEvent;
    const control = (target as Element).closest(controls);
    const name = control ? getControlName(control) : '';
    if (number === 1) clicked = { control, name };
    if (number < 2 || (clicked?.control === control && clicked.name === name)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  for (const type of ['click', 'dblclick']) area.addEventListener(type, onClick, { capture: true });
}
