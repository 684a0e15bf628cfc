/** A panel beside the editor, which the desktop shell embeds at the window's right edge. In pixels. */
let panelWidth = 0;

/** The width that the editor has to itself. */
export const getPageWidth = (): number => window.innerWidth - panelWidth;

/** Everything that is shown from now on fits beside the panel, dialogs and menus included. */
export function leaveRoomForPanel(width: number): void {
  // The shell places the panel again after each resize, also after the one that is dispatched here.
  if (width === panelWidth) return;
  panelWidth = width;
  const { style } = document.body;
  style.width = width > 0 ? `calc(100% - ${width}px)` : '';
  // Elements with a fixed position are placed within the body.
  style.contain = width > 0 ? 'layout' : '';
  window.dispatchEvent(new Event('resize'));
}
