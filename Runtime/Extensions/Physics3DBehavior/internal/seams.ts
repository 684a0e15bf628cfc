import { clamp } from '@runtime/engine';
import { Quaternion, Vector3 } from 'three';
import { readRotation, readVector } from './joltVectors';
import type { SimulatedBehavior } from './SimulatedBehavior';

const axes = ['x', 'y', 'z'] as const;
/** In meters. Boxes that are this near to each other leave no gap. */
const nearby = 0.01;

/** Turns a point of the scene into one of a body, or back. In meters. */
const toBody = ({ body }: SimulatedBehavior, point: Vector3) =>
  point.sub(readVector(body!.GetPosition())).applyQuaternion(readRotation(body!.GetRotation()).invert());
const toScene = ({ body }: SimulatedBehavior, point: Vector3) =>
  point
    .applyQuaternion(readRotation(body!.GetRotation(), new Quaternion()))
    .add(readVector(body!.GetPosition()));

function contains(box: SimulatedBehavior, point: Vector3): boolean {
  const inside = toBody(box, point.clone());
  return axes.every((axis) => Math.abs(inside[axis]) < box.halfBox![axis]);
}

/**
 * Whether a body touches a side of a box only where another one covers it. Floors and walls are made of many boxes, whose
 * seams would trip what rolls or slides along them. The normal points out of the box.
 */
export function isSeam(
  box: SimulatedBehavior,
  point: Vector3,
  normal: Vector3,
  neighbors: SimulatedBehavior[],
): boolean {
  const half = box.halfBox!;
  const touched = toBody(box, point.clone());
  const outward = normal.clone().applyQuaternion(readRotation(box.body!.GetRotation()).invert());
  return axes.some((side) => {
    if (Math.abs(outward[side]) < 0.05) return false;
    const beside = new Vector3();
    for (const axis of axes) {
      const most = Math.max(0, half[axis] - nearby);
      beside[axis] = clamp(touched[axis], -most, most);
    }
    beside[side] = Math.sign(outward[side]) * (half[side] + nearby);
    toScene(box, beside);
    return neighbors.some((neighbor) => contains(neighbor, beside));
  });
}
