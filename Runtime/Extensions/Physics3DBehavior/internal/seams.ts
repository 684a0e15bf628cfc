import { clamp } from '@runtime/engine';
import { Vector3 } from 'three';
import { readRotation, readVector } from './joltVectors';
import type { SimulatedBehavior } from './SimulatedBehavior';

const axes = ['x', 'y', 'z'] as const;
/** In meters. Boxes that are this near to each other leave no gap. */
const nearby = 0.01;
/** In meters. What touches a covered side reaches no farther into it. */
const edgeWidth = 0.05;
/** The cosine of the angle between a side and what runs along it. */
const parallel = 0.01;

/** Turns a vector of the scene into one of a body. */
const toBody = ({ body }: SimulatedBehavior, vector: Vector3) =>
  vector.applyQuaternion(readRotation(body!.GetRotation()).invert());

/** In meters. */
export function isInBox(box: SimulatedBehavior, point: Vector3): boolean {
  const inside = toBody(box, point.clone().sub(readVector(box.body!.GetPosition())));
  return axes.every((axis) => Math.abs(inside[axis]) < box.halfBox![axis]);
}

/**
 * Whether a body runs into a side of a box only where another box covers it. Floors and walls are made of many boxes,
 * whose seams would trip what rolls or slides along them. `mover` is the center of the body, and the normal points out of
 * the box.
 */
export function isSeam(
  box: SimulatedBehavior,
  mover: Vector3,
  point: Vector3,
  normal: Vector3,
  isCovered: (point: Vector3) => boolean,
): boolean {
  const outward = toBody(box, normal);
  const half = box.halfBox!;
  const center = readVector(box.body!.GetPosition());
  const touched = toBody(box, point.clone().sub(center));
  const from = toBody(box, mover.clone().sub(center));
  return axes.some((side) => {
    const direction = Math.sign(outward[side]);
    const isNearSide = touched[side] * direction > half[side] - edgeWidth;
    const isAtEdge = (axis: (typeof axes)[number]) =>
      axis !== side && Math.abs(touched[axis]) > half[axis] - edgeWidth;
    // Otherwise, it would get between two boxes that cover each other.
    const isBeyond = from[side] * direction > half[side];
    if (Math.abs(outward[side]) < parallel || !isBeyond || !isNearSide || !axes.some(isAtEdge)) return false;
    const beside = new Vector3();
    for (const axis of axes) {
      const most = Math.max(0, half[axis] - nearby);
      beside[axis] = clamp(touched[axis], -most, most);
    }
    beside[side] = direction * (half[side] + nearby);
    return isCovered(beside.applyQuaternion(readRotation(box.body!.GetRotation())).add(center));
  });
}
