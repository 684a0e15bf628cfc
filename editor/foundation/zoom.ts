/** One step of the zoom commands: eight steps double the zoom. */
export const zoomInFactor = 2 ** (1 / 8);
export const zoomOutFactor = 2 ** (-1 / 8);

/** The zoom factor of one wheel event, whatever its magnitude. A positive delta zooms in. */
export const getWheelZoomFactor = (delta: number): number => 1.7 ** (Math.sign(delta) / 16);

export const clampZoom = (zoom: number): number => Math.max(Math.min(zoom, 128), 1 / 128);
