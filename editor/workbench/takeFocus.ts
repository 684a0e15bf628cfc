import { isFocusOutsideEditorFrame } from '@ui/keyboard/isFocusOutsideEditorFrame';

/**
 * Lets the keys work in an editor as soon as it is shown. Returns the function that gives up waiting for a dialog that
 * has the focus: the palette, or the progress of the project that opens with this editor.
 */
export function takeFocus(area: HTMLElement | null, focus: () => void): (() => void) | undefined {
  const tab = area?.closest('[role="tabpanel"]') ?? area;
  // The list of functions beside a sheet keeps the focus when it changes sheets.
  if (!tab || tab.contains(tab.ownerDocument.activeElement)) return;
  const page = tab.ownerDocument;
  // The arrow keys go through the tabs, and must not move what the editor has selected.
  if (page.activeElement?.matches('[role="tab"]:focus-visible')) return;
  if (!isFocusOutsideEditorFrame(page)) {
    focus();
    return;
  }

  const waiting = new AbortController();
  const { signal } = waiting;
  const onFocusOut = () =>
    // Most dialogs return the focus, but only after this event.
    setTimeout(() => {
      if (signal.aborted || isFocusOutsideEditorFrame(page)) return;
      waiting.abort();
      if (page.activeElement === page.body) focus();
    });
  page.addEventListener('focusout', onFocusOut, { signal });
  return () => waiting.abort();
}
