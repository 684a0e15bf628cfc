import { isTextInputFocused } from '@foundation/preferences/shortcuts';
import { Signal } from '@foundation/Signal';
import { getActiveWindow } from '@foundation/window/activeWindow';
import { flushSync } from 'react-dom';

/** For what only makes a change of its field's text when the field is closed. */
export const typingCommitted = new Signal();

/**
 * Makes what is being typed a change of the project, for what is done without leaving the field. Fields commit their text
 * when they lose the focus: this tells them so, as when the user goes to another window and back, but they keep it.
 */
export function commitTyping(): void {
  const { document: page } = getActiveWindow();
  const field = isTextInputFocused(page) ? (page.activeElement as HTMLInputElement) : null;
  const { selectionStart, selectionEnd } = field ?? {};
  for (const type of ['focusout', 'focusin'])
    flushSync(() => field?.dispatchEvent(new FocusEvent(type, { bubbles: true })));
  // Some fields select their text, or move the caret, when they get the focus.
  if (typeof selectionStart === 'number') field?.setSelectionRange(selectionStart, selectionEnd ?? null);
  typingCommitted.emit();
}
