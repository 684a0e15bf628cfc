import type { MouseEvent } from 'react';

const textFields = 'textarea, input, [contenteditable="true"]';

/**
 * For the mousedown events of bars around an editor: their buttons leave the focus in the editor, where its shortcuts
 * work. A field that was being edited commits its text, and passes the focus on to what it is in.
 */
export function keepFocusInEditor(event: MouseEvent<HTMLElement>): void {
  const target = event.target as Element;
  // Menus and dialogs of the buttons are elsewhere in the page.
  if (!event.currentTarget.contains(target) || target.closest(`${textFields}, select`)) return;
  const field = event.currentTarget.ownerDocument.activeElement?.closest(textFields);
  if (field) {
    const owner = field.parentElement?.closest<HTMLElement>('[tabindex]');
    if (!owner) return;
    owner.focus({ preventScroll: true });
  }
  event.preventDefault();
}
