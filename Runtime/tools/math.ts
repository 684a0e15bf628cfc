import { toDegrees, toRadians } from '../angles';

export { getAngleDifference, toDegrees, toRadians } from '../angles';

export function roundTo(value: number, decimals: number): number {
  const factor = 10 ** Math.min(15, Math.max(0, Math.floor(decimals)));
  const rounded = Math.round(value * factor) / factor;
  return Number.isFinite(rounded) ? rounded : value;
}
export const clamp = (value: number, minimum: number, maximum: number): number =>
  Math.min(maximum, Math.max(minimum, value));
/** Has the sign of the divisor, so that it also wraps around below 0. */
export const mod = (value: number, divisor: number): number => value - divisor * Math.floor(value / divisor);
export const lerp = (from: number, to: number, weight: number): number => from + (to - from) * weight;

export const getDistance = (x1: number, y1: number, x2: number, y2: number): number =>
  Math.hypot(x2 - x1, y2 - y1);
export const getAngle = (x1: number, y1: number, x2: number, y2: number): number =>
  toDegrees(Math.atan2(y2 - y1, x2 - x1));
export const getXFromAngleAndDistance = (angle: number, distance: number): number =>
  Math.cos(toRadians(angle)) * distance;
export const getYFromAngleAndDistance = (angle: number, distance: number): number =>
  Math.sin(toRadians(angle)) * distance;
export const getPi = (): number => Math.PI;
