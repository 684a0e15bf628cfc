/** What events move farther in one frame is somewhere else: it hurls nothing away, and keeps its speed. In meters. */
export const longestPush = 2;

/** A body that events had moved before the last step: where they had put it, and how fast it was after the step. */
export interface HeldBody<Vector> {
  place: Vector;
  velocity: Vector;
}

/**
 * The speed along an axis of a body that events have moved again, from `stepped`, where the last step had left it. What
 * they put back in frame after frame, like a crate that follows the mouse, doesn't gather speed as if it fell.
 */
export function getHeldSpeed<Axis extends 'x' | 'y' | 'z'>(
  axis: Axis,
  { place, velocity }: HeldBody<Record<Axis, number>>,
  stepped: Record<Axis, number>,
  newPlace: Record<Axis, number>,
  speed: number,
): number {
  const [way, back] = [stepped[axis] - place[axis], newPlace[axis] - stepped[axis]];
  const isPutBack = way * back < 0 && Math.abs(back) > 0.9 * Math.abs(way) && Math.abs(back) < longestPush;
  // What events have added since the step stays, as when they throw it.
  return isPutBack ? speed - velocity[axis] : speed;
}
