/** What events move farther in one frame is somewhere else: it hurls nothing away, and keeps its speed. In meters. */
export const longestPush = 2;
/** In pixels. Events that round positions to whole pixels hold nothing. */
const longestRounding = 0.51;

/** A body that events had moved before the last step: where they had put it, and its velocity around the step. */
export interface HeldBody<Vector> {
  place: Vector;
  before: Vector;
  after: Vector;
}

/**
 * The speed along an axis of a body that events have moved again, from `stepped`, where the last step had left it. While
 * they do so in each frame, like a crate that follows the mouse, it doesn't gather speed as if it fell. In meters. Not for
 * a body whose velocity events set, too.
 */
export function getHeldSpeed<Axis extends 'x' | 'y' | 'z'>(
  axis: Axis,
  held: HeldBody<Record<Axis, number>>,
  stepped: Record<Axis, number>,
  newPlace: Record<Axis, number>,
  speed: number,
  scale: number,
): number {
  const [way, back] = [stepped[axis] - held.place[axis], newPlace[axis] - stepped[axis]];
  const distance = Math.abs(back);
  if (distance * scale < longestRounding || distance > longestPush) return speed;
  const [before, after] = [held.before[axis], held.after[axis]];
  const isPutBack = way * back < 0 && distance > Math.abs(way) / 2;
  const kept = isPutBack ? 0 : Math.abs(after) > Math.abs(before) ? before : after;
  // What events have added since the step stays, as when they throw it.
  return kept + speed - after;
}
