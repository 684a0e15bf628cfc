import { hexStringToRgbColor, isLightColor } from '../colors';
import { optionalRequire } from '../optionalRequire';

const lastColors = new WeakMap<Document, string>();
const overlayTargets = new WeakMap<Document, string>();

/** Registers the id by which the main process knows a pop-out document's title bar. */
export const registerTitleBarOverlayTarget = (targetDocument: Document, targetId: string): void => {
  overlayTargets.set(targetDocument, targetId);
};

export const unregisterTitleBarOverlayTarget = (targetDocument: Document): void => {
  overlayTargets.delete(targetDocument);
};

/** Colours the window that shows a document, with the buttons that the system draws over its title bar. */
export function setWindowBackgroundColor(color: string, targetDocument: Document = document): void {
  if (!color || lastColors.get(targetDocument) === color) return;
  const symbolColor = isLightColor(hexStringToRgbColor(color)) ? '#000000' : '#ffffff';
  optionalRequire('channels')
    ?.invoke('titlebar-set-overlay-options', { color, symbolColor }, overlayTargets.get(targetDocument))
    .catch((error) => console.error('Unable to colour the title bar:', error));
  targetDocument.querySelector('meta[name="theme-color"]')?.setAttribute('content', color);
  targetDocument.body.style.backgroundColor = color;
  targetDocument.documentElement.style.backgroundColor = color;
  lastColors.set(targetDocument, color);
}
