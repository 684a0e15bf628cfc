export const toRadians = (degrees: number): number => (degrees * Math.PI) / 180;
export const toDegrees = (radians: number): number => (radians * 180) / Math.PI;

/** The shortest signed difference between two angles, from -180 to 180. */
export function getAngleDifference(from: number, to: number): number {
  const difference = (((to - from) % 360) + 360) % 360;
  return difference > 180 ? difference - 360 : difference;
}

/** Rotates from one angle toward another, by no more than the given degrees. */
export function turnToward(from: number, to: number, most: number): number {
  const difference = getAngleDifference(from, to);
  return Math.abs(difference) <= most ? to : from + Math.sign(difference) * most;
}
