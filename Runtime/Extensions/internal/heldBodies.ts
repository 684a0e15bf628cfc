import type { RuntimeObject } from '@runtime/engine';

/** In pixels. Events that round positions to whole pixels hold nothing. */
const longestRounding = 0.51;
/** In pixels: the precision of bodies. */
const sameMove = 0.01;
const parts = { x: 'X', y: 'Y', z: 'Z' } as const;
type Axis = keyof typeof parts;
/** In meters. */
type Vector = Readonly<Record<Axis, number>>;

/** A body that events had moved before the last step. */
export interface HeldBody {
  /** Where events had found it, and where they had put it. */
  from: Vector;
  place: Vector;
  /** Its velocity before and after the step. */
  before: Vector;
  after: Vector;
}

/** Whether a move takes back most of the one before. */
const isPutBack = (way: number, back: number) => way * back < 0 && Math.abs(back) > Math.abs(way) / 2;

/** After the step: a wall may have pushed the body back, and the behaviors that steer its object learn of it. */
export function reportPush(
  owner: RuntimeObject,
  { from, place }: HeldBody,
  stepped: Pick<Vector, 'x' | 'y'>,
  scale: number,
): void {
  const getPush = (axis: 'x' | 'y') => {
    const back = stepped[axis] - place[axis];
    return isPutBack(place[axis] - from[axis], back) ? back * scale : 0;
  };
  owner.reportPush(getPush('x'), getPush('y'));
}

/**
 * Takes note of a body that events have moved from `stepped`, where the last step had left it, and says how fast it goes on
 * (`before`). While the player, a tween or events hold it, it doesn't gather speed as if it fell. `last` is null for what a force
 * has moved, and for what has a velocity from events: those push it on.
 */
export function holdBody(
  owner: RuntimeObject,
  last: HeldBody | null,
  stepped: Vector,
  place: Vector,
  velocity: Vector,
  scale: number,
): HeldBody {
  const isHeldByEvents = (axis: Axis) => {
    if (!last) return false;
    const back = place[axis] - stepped[axis];
    if (!isPutBack(stepped[axis] - last.place[axis], back) || Math.abs(back) * scale < longestRounding)
      return false;
    if (place[axis] === last.place[axis]) return true;
    // Events that move it by as much as in the last frame push it on, as in a jump.
    const isPushed = Math.abs(back - (last.place[axis] - last.from[axis])) * scale < sameMove;
    return !isPushed && Math.abs(last.after[axis]) > Math.abs(last.before[axis]);
  };
  const getSpeed = (axis: Axis) => {
    if (owner.isHeld(parts[axis])) return 0;
    // What events have added since the step stays, as when they throw it.
    return isHeldByEvents(axis) ? velocity[axis] - last!.after[axis] : velocity[axis];
  };
  const before = { x: getSpeed('x'), y: getSpeed('y'), z: getSpeed('z') };
  return { from: stepped, place, before, after: before };
}

/**
 * A kinematic body pushes others no faster than events had also moved it in the last frame: this is the part of its speed with
 * which it pushes. What events move at once is somewhere else, and would hurl others away.
 */
export const getPushShare = (speed: number, last: number): number => (speed > last ? last / speed : 1);

/**
 * In pixels: so far before its place, a body that events move farther at once meets others. In the very place of a crate or a
 * wall, the two could push each other to any side.
 */
const approach = 4;
/** The last part of its way, on which it meets others. */
export const getPushWay = (share: number, distance: number): number =>
  Math.max(share, Math.min(1, approach / distance));
