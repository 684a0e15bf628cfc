import type { Point } from '@editor/geometry/Point';
import type { ElementSize } from '../../layout/useElementSize';

/** Where an image lies in its pane: its top left corner, in pixels, and its zoom. */
export interface ImageView extends Point {
  factor: number;
}

/** Enlarged images get a whole factor, so that all their pixels have the same size. */
export function getFitFactor(image: ElementSize | null, pane: ElementSize | null, isSpaced: boolean): number {
  if (!image?.width || !image.height || !pane?.width || !pane.height) return 1;
  const factor = Math.min(pane.width / image.width, pane.height / image.height) * (isSpaced ? 0.7 : 0.95);
  return factor > 1 ? Math.floor(factor) : factor;
}

export const centerView = (image: ElementSize, pane: ElementSize, factor: number): ImageView => ({
  factor,
  x: (pane.width - image.width * factor) / 2,
  y: (pane.height - image.height * factor) / 2,
});

export const getZoomLimits = (fitFactor: number) => ({ min: fitFactor / 4, max: fitFactor * 4 });

export const panView = (view: ImageView, deltaX: number, deltaY: number): ImageView => ({
  ...view,
  x: view.x + deltaX,
  y: view.y + deltaY,
});

/** Keeps the pixel of the image that is under the point in its place. */
export function zoomViewTo(view: ImageView, factor: number, point: Point): ImageView {
  const share = 1 - factor / view.factor;
  return { ...panView(view, (point.x - view.x) * share, (point.y - view.y) * share), factor };
}

export function zoomViewBy(view: ImageView, multiplier: number, point: Point, fitFactor: number): ImageView {
  const { min, max } = getZoomLimits(fitFactor);
  const factor = Math.min(Math.max(view.factor * multiplier, min), max);
  return factor === view.factor ? view : zoomViewTo(view, factor, point);
}
