/** Milliseconds before a tooltip appears. */
export const tooltipEnterDelay = 300;

/** Stacking order: in-app tutorials are above dialogs, and menus above the tutorials' blocking layer. */
const tutorialOverlayZIndex = 1501;
export const aboveBlockingLayerZIndex = tutorialOverlayZIndex + 1;

/** Of lists and choosers: what is below them can have the same colour, so that they need an outline. */
export const floatingShadow = '0 0 0 1px var(--theme-toolbar-separator-color), 0 4px 16px rgb(0 0 0 / 30%)';
