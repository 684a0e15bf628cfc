import type { MouseEvent } from 'react';

const textFields = 'textarea, input, [contenteditable="true"]';

/** A field that was being edited commits its text. What it is in gets the focus if it can, and handles undo. */
function commitField({ activeElement }: Document): void {
  const field = activeElement?.closest(textFields);
  const owner = field?.parentElement?.closest<HTMLElement>('[tabindex]');
  if (owner) owner.focus({ preventScroll: true });
  // As when the user goes to another window. The caret stays where it is.
  else field?.dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
}

/**
 * For the mousedown events of bars around an editor: their buttons leave the focus in the editor, where its shortcuts
 * work.
 */
export function keepFocusInEditor(event: MouseEvent<HTMLElement>): void {
  const target = event.target as Element;
  // Menus and dialogs of the buttons are elsewhere in the page.
  if (!event.currentTarget.contains(target) || target.closest(`${textFields}, select`)) return;
  commitField(event.currentTarget.ownerDocument);
  event.preventDefault();
}

/** For the mousedown events of tabs: the tab of the panel that has the focus leaves it there. */
export function keepFocusInTabPanel({ currentTarget: tab }: MouseEvent<HTMLElement>): void {
  const page = tab.ownerDocument;
  const panel = page.getElementById(tab.getAttribute('aria-controls') ?? '');
  if (!panel?.contains(page.activeElement)) return;
  commitField(page);
  const focused = page.activeElement as HTMLElement;
  // Canceling the event would also keep the tab from being dragged.
  tab.addEventListener('focus', () => focused.focus({ preventScroll: true }), { once: true });
}
