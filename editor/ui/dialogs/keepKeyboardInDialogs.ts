import { subscribeToOpenedDialogsCount } from './openedDialogsCount';

/** A page that takes the keyboard so often within a second does so on purpose. */
const mostTakes = 3;

/** Whether the user can press it. The pages of strangers lie below the dialogs, which cover the window. */
function isOnTop(frame: HTMLIFrameElement): boolean {
  const { left, top, width, height } = frame.getBoundingClientRect();
  return document.elementFromPoint(left + width / 2, top + height / 2) === frame;
}

/**
 * A page in a frame can take the keyboard at any time, even one that isn't shown, and would then read the password that
 * the user types into a dialog. No attribute of frames forbids that: so the dialog gets the keyboard back before the next
 * key, and a page that insists is ended.
 */
export function keepKeyboardInDialogs(): void {
  let hasDialogs = false;
  subscribeToOpenedDialogsCount(({ openedDialogsCount }) => {
    hasDialogs = openedDialogsCount > 0;
  });
  let former: HTMLElement | null = null;
  document.addEventListener('focusin', ({ target }) => {
    if (!(target instanceof HTMLIFrameElement)) former = target as HTMLElement;
  });

  let takes: number[] = [];
  const takeBack = () => {
    const frame = document.activeElement;
    const dialog = hasDialogs ? former?.closest('[aria-modal="true"]') : null;
    if (!(frame instanceof HTMLIFrameElement) || !dialog?.isConnected || dialog.contains(frame)) return;
    // Wallets and password managers show their frames over the dialogs. So does the desktop program, beside the body: its
    // shell knows whether the user has gone there.
    if (isOnTop(frame) || !document.body.contains(frame)) return;
    const now = performance.now();
    takes = [...takes.filter((time) => now - time < 1000), now];
    if (takes.length >= mostTakes) frame.src = 'about:blank';
    frame.blur();
    window.focus();
    former!.focus();
  };
  // During the event, the browser is still moving the focus.
  window.addEventListener('blur', () => setTimeout(takeBack));
}
