/** Double clicks on buttons, for all pages: some people double click everything. */

const controls = 'button, a, [role="button"], [role^="menuitem"], [role="option"], [role="tab"]';

/** Pages reuse their elements: a button that is called "Stop" now isn't the one that was "Send". */
export const getControlName = (control: Element): string =>
  control.getAttribute('aria-label') ?? control.textContent ?? '';

/**
 * Drops the second click of a double click if what is under the pointer has changed since the first one, and Enter that
 * is held down once the focus is elsewhere. A button that is still there, like "+" or "Undo", gets each.
 */
export function ignoreStrayClicks(area: Window | HTMLElement): void {
  let pressed: { control: Element | null; name: string } | null = null;
  const onPress = (event: Event) => {
    // `detail` counts the clicks of a sequence. It is 0 for those of the keyboard.
    const { detail, repeat = detail > 1, key, target } = event as MouseEvent & Partial<KeyboardEvent>;
    if (key ? key !== 'Enter' : detail === 0) return;
    const control = (target as Element).closest(controls);
    const name = control ? getControlName(control) : '';
    if (!repeat) pressed = { control, name };
    else if (pressed?.control !== control || pressed.name !== name) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
  };
  for (const type of ['click', 'dblclick', 'keydown'])
    area.addEventListener(type, onPress, { capture: true });
}
