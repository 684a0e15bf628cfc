import { isFocusOutsideEditorFrame } from '@ui/keyboard/isFocusOutsideEditorFrame';
import type { Sheet } from './model/Sheet';

/**
 * Lets the keys work in a sheet as soon as it is shown. Returns the function that gives up waiting for a dialog that
 * has the focus: the palette, or the progress of the project that opens with this sheet.
 */
export function takeFocus(sheet: Sheet): (() => void) | undefined {
  const tab = sheet.area.current?.closest('[role="tabpanel"]') ?? sheet.area.current;
  // The list of functions beside a sheet keeps the focus when it changes sheets.
  if (!tab || tab.contains(tab.ownerDocument.activeElement)) return;
  const page = tab.ownerDocument;
  if (!isFocusOutsideEditorFrame(page)) {
    sheet.focus();
    return;
  }

  const waiting = new AbortController();
  const { signal } = waiting;
  const onFocusOut = () =>
    // Most dialogs return the focus, but only after this event.
    setTimeout(() => {
      if (signal.aborted || isFocusOutsideEditorFrame(page)) return;
      waiting.abort();
      if (page.activeElement === page.body) sheet.focus();
    });
  page.addEventListener('focusout', onFocusOut, { signal });
  return () => waiting.abort();
}
