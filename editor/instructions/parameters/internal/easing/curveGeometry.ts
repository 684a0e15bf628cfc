/*
 * Holds the calculations behind the curve drawings, without any rendering. One part converts and
 * changes the control points for the interactive editor, the other samples an easing into an SVG
 * path for thumbnails. In both, y is flipped, because progress grows upwards and pixels downwards.
 */
import { type CubicBezierPoints, getEasingFunction, getEasingRange } from '@core/tables/easings';
import type { Point } from '@editor/geometry/Point';

export type ControlPointIndex = 0 | 1;

export interface ValueRange {
  min: number;
  max: number;
}

/** Room around the unit square for the handles. */
const inset = 16;

export const clampTime = (time: number): number => Math.min(1, Math.max(0, time));

export const getControlPoint = (points: CubicBezierPoints, index: ControlPointIndex): Point =>
  index === 0 ? { x: points[0], y: points[1] } : { x: points[2], y: points[3] };

/**
 * Returns new points and leaves the given ones alone. Only x is clamped, so a handle can be
 * dragged above 1 or below 0.
 */
export const withControlPoint = (
  [x1, y1, x2, y2]: CubicBezierPoints,
  index: ControlPointIndex,
  { x, y }: Point,
): CubicBezierPoints => (index === 0 ? [clampTime(x), y, x2, y2] : [x1, y1, clampTime(x), y]);

/** Holds 0, 1 and both control points, with a margin that invites to overshoot. */
export const getVerticalRange = ([, y1, , y2]: CubicBezierPoints): ValueRange => ({
  min: Math.min(-0.25, y1, y2),
  max: Math.max(1.25, y1, y2),
});

/** Converts between (time, progress) and the pixels of a square drawing. */
export function makeCurveView(size: number, { min, max }: ValueRange) {
  // `size` must exceed twice the inset. At 320 the side is 288, and with a range from -0.25 to
  // 1.25 the progress 1 lies at y = 64.
  const side = size - 2 * inset;
  return {
    toDrawing: ({ x, y }: Point): Point => ({
      x: inset + x * side,
      y: inset + ((max - y) / (max - min)) * side,
    }),
    // The exact inverse of `toDrawing`. It doesn't clamp, so a pixel outside the square gives a
    // time outside 0 to 1.
    toCurve: ({ x, y }: Point): Point => ({
      x: (x - inset) / side,
      y: max - ((y - inset) / side) * (max - min),
    }),
  };
}

const thumbnailSteps = 60;

/** Returns nothing for a name that is no easing. */
export function getEasingThumbnailPath(easingName: string, width: number, height: number, margin: number) {
  const easing = getEasingFunction(easingName);
  if (!easing) return undefined;
  const { min, max } = getEasingRange(easing, thumbnailSteps);
  // A flat easing has an empty range, and the 1 avoids dividing by zero.
  const toY = (value: number) => height - margin - ((value - min) / (max - min || 1)) * (height - 2 * margin);
  const curvePath = Array.from({ length: thumbnailSteps + 1 }, (_, step) => {
    const time = step / thumbnailSteps;
    const x = margin + time * (width - 2 * margin);
    return `${step === 0 ? 'M' : 'L'}${x.toFixed(2)} ${toY(easing(time)).toFixed(2)}`;
  }).join(' ');
  return { curvePath, startGuideY: toY(0), endGuideY: toY(1) };
}
