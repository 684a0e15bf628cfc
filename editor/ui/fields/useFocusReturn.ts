import { type FocusEvent, useRef } from 'react';

/** The desktop shell blocks the page with a `<dialog>` while the system's file chooser or message box is open. */
const getModal = (element: Element | null) => element?.closest('.MuiModal-root, dialog') ?? null;

/** Whether the focus goes to another window, or to a dialog that opens: the field gets it back when they close. */
function isTemporary({ currentTarget, relatedTarget }: FocusEvent): boolean {
  if (currentTarget.ownerDocument.activeElement === currentTarget) return true;
  const modal = getModal(relatedTarget);
  return modal !== null && modal !== getModal(currentTarget);
}

/**
 * For fields that open a list on focus. When the focus only returns, from a file chooser or a dialog that was opened
 * from the list, the list would cover the next field.
 */
export function useFocusReturn() {
  const isAway = useRef(false);
  return {
    leave(event: FocusEvent): void {
      isAway.current = isTemporary(event);
    },
    /** Returns whether the focus only returned. */
    enter(): boolean {
      const hasReturned = isAway.current;
      isAway.current = false;
      return hasReturned;
    },
  };
}
