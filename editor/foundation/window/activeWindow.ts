let activePopOut: Window | null = null;

/**
 * The window that the user last worked in: the page's own, or a pop-out. Questions are asked there, and browsers only
 * give that one the clipboard and file pickers.
 */
export const getActiveWindow = (): Window => (activePopOut && !activePopOut.closed ? activePopOut : window);

/** The window that shows an element. Its frames and observers keep running while the page's own is minimized. */
export const getWindowOf = (element: Element | null | undefined): Window & typeof globalThis =>
  element?.ownerDocument.defaultView ?? window;

/** Makes a pop-out count for `getActiveWindow`, until the signal aborts. */
export function trackPopOutActivity(popOut: Window, signal: AbortSignal): void {
  const activate = () => {
    activePopOut = popOut;
  };
  const deactivate = () => {
    if (activePopOut === popOut) activePopOut = null;
  };
  for (const type of ['pointerdown', 'keydown']) {
    popOut.addEventListener(type, activate, { capture: true, signal });
    window.addEventListener(type, deactivate, { capture: true, signal });
  }
  // The native menu sends no input event.
  window.addEventListener('focus', deactivate, { signal });
  signal.addEventListener('abort', deactivate);
}
