import { clamp, type RuntimeObject } from '@runtime/engine';

/** What events move farther in one frame is somewhere else, and keeps its speed. In meters. */
const longestMove = 2;
/** In pixels. Events that round positions to whole pixels hold nothing. */
const longestRounding = 0.51;
/** In pixels: the precision of bodies. */
const sameMove = 0.01;

/** A body that events had moved before the last step: from where to where, and its velocity after the step. */
export interface HeldBody<Vector> {
  from: Vector;
  place: Vector;
  velocity: Vector;
}

/** Whether a move takes back most of the one before. */
const isPutBack = (way: number, back: number) => way * back < 0 && Math.abs(back) > Math.abs(way) / 2;

/** After the step: a wall may have pushed the body back, and the behaviors that steer its object learn of it. */
export function reportPush(
  owner: RuntimeObject,
  { from, place }: HeldBody<Record<'x' | 'y', number>>,
  stepped: Record<'x' | 'y', number>,
  scale: number,
): void {
  const getPush = (axis: 'x' | 'y') => {
    const back = stepped[axis] - place[axis];
    return isPutBack(place[axis] - from[axis], back) ? back * scale : 0;
  };
  owner.reportPush(getPush('x'), getPush('y'));
}

/**
 * The speed along an axis of a body that events have moved again, from `stepped`, where the last step had left it. While
 * they put it back in each frame, like a crate that follows the mouse, it doesn't gather speed as if it fell. In meters. Not
 * for a body whose velocity events set, too, or that forces move: those push it on.
 */
export function getHeldSpeed<Axis extends 'x' | 'y' | 'z'>(
  axis: Axis,
  { from, place, velocity }: HeldBody<Record<Axis, number>>,
  stepped: Record<Axis, number>,
  newPlace: Record<Axis, number>,
  speed: number,
  scale: number,
): number {
  const [way, back] = [stepped[axis] - place[axis], newPlace[axis] - stepped[axis]];
  const distance = Math.abs(back);
  // Events that move the body by as much as in the last frame push it on, as in a jump.
  const isPushed =
    newPlace[axis] !== place[axis] && Math.abs(back - (place[axis] - from[axis])) * scale < sameMove;
  const isHeld =
    isPutBack(way, back) && !isPushed && distance * scale >= longestRounding && distance <= longestMove;
  // What events have added since the step stays, as when they throw it.
  return isHeld ? speed - velocity[axis] : speed;
}

/** Frames differ a little in length. */
const sameSpeed = 1.1;
/**
 * The part of its speed with which a kinematic body that events move pushes others: as far as it was as fast in the last
 * frame, too. What events move at once is somewhere else, and would hurl them away.
 */
export function getPushShare(speed: readonly number[], last: readonly number[]): number {
  const multiply = (other: readonly number[]) =>
    speed.reduce((sum, each, axis) => sum + each * other[axis]!, 0);
  const size = multiply(speed);
  return size > 0 ? clamp((sameSpeed * multiply(last)) / size, 0, 1) : 1;
}

/**
 * In pixels: so far before its place, a body that events move farther at once meets others. In the very place of a crate or a
 * wall, the two could push each other to any side.
 */
const approach = 4;
/** The last part of its way, on which it meets others. */
export const getPushWay = (share: number, distance: number): number =>
  distance > approach ? Math.max(share, approach / distance) : share;
