/** Milliseconds before a tooltip appears. */
export const tooltipEnterDelay = 300;

/** Stacking order: in-app tutorials are above dialogs, and menus above the tutorials' blocking layer. */
const tutorialOverlayZIndex = 1501;
export const aboveBlockingLayerZIndex = tutorialOverlayZIndex + 1;
