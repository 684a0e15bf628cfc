import type Jolt from 'jolt-physics';
import { Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { forward, getCenter, getRotation, right, rotate } from '../../internal/space';
import { readRotation, readVector } from './joltVectors';
import type { SimulatedBehavior } from './SimulatedBehavior';
import type { Simulation } from './Simulation';

/** In the frame of its object, so that the joint can be made again wherever the object has gone. */
interface JointEnd {
  /** Null when a saved game names an object that wasn't saved. */
  physics: SimulatedBehavior | null;
  anchor: Vector3Like;
  axis: Vector3Like;
  normal: Vector3Like;
}
/** Plain data, for saved games. */
export interface Joint {
  kind: 'fixed' | 'ball' | 'hinge';
  ends: [JointEnd, JointEnd];
  /** The anchor in the scene, as events gave it. Older saves lack it. */
  given?: Vector3Like;
}

export function describeJoint(
  kind: Joint['kind'],
  [first, second]: [SimulatedBehavior, SimulatedBehavior],
  anchor: Vector3Like,
  direction: Vector3Like,
): Joint {
  const axis = new Vector3().copy(direction).normalize();
  if (axis.lengthSq() === 0) axis.setZ(1);
  const normal = axis
    .clone()
    .cross(Math.abs(axis.x) < 0.9 ? forward : right)
    .normalize();
  const describeEnd = (physics: SimulatedBehavior): JointEnd => {
    const object: RuntimeObject3D = physics.owner;
    const inverse = getRotation(object).invert();
    const toLocal = (vector: Vector3Like) => ({ ...rotate(vector, inverse) });
    return {
      physics,
      anchor: toLocal(getCenter(object).negate().add(anchor)),
      axis: toLocal(axis),
      normal: toLocal(normal),
    };
  };
  return { kind, ends: [describeEnd(first), describeEnd(second)], given: { ...anchor } };
}

/** In pixels: a heavy load pulls the two anchors of a joint apart. */
const sameAnchor = 1;
const areNear = (one?: Vector3Like, other?: Vector3Like): boolean =>
  !!one && !!other && new Vector3().copy(one).distanceTo(other) < sameAnchor;

const getMatches = (one: Joint, other: Joint) =>
  one.ends.map((end) => [end, other.ends.find(({ physics }) => physics === end.physics)] as const);
/** Whether two joints hold the same objects in the same way. */
export const joinsTheSame = (one: Joint, other: Joint): boolean =>
  one.kind === other.kind && getMatches(one, other).every(([, match]) => match);

/** Whether two joints hold the same objects also at the same place, in the scene or on one of them. */
export const isSameJoint = (one: Joint, other: Joint): boolean =>
  joinsTheSame(one, other) &&
  (areNear(one.given, other.given) ||
    getMatches(one, other).some(([end, match]) => areNear(end.anchor, match!.anchor)));

export function makeConstraint(
  simulation: Simulation,
  { kind, ends }: Joint,
  bodies: [Jolt.Body, Jolt.Body],
  metersPerPixel: number,
): Jolt.Constraint {
  const { api } = simulation;
  const Settings = {
    fixed: api.FixedConstraintSettings,
    ball: api.PointConstraintSettings,
    hinge: api.HingeConstraintSettings,
  }[kind];
  return simulation.use(new Settings(), (settings) => {
    for (const side of [1, 2] as const) {
      const [end, body] = [ends[side - 1]!, bodies[side - 1]!];
      const rotation = readRotation(body.GetRotation());
      const anchor = rotate(end.anchor, rotation)
        .multiplyScalar(metersPerPixel)
        .add(readVector(body.GetPosition()));
      const axis = simulation.toVector(rotate(end.axis, rotation));
      const normal = simulation.toVector(rotate(end.normal, rotation), 1, 1);
      settings[`mPoint${side}`] = simulation.toPoint(anchor);
      if (settings instanceof api.FixedConstraintSettings) {
        settings[`mAxisX${side}`] = axis;
        settings[`mAxisY${side}`] = normal;
      } else if (settings instanceof api.HingeConstraintSettings) {
        settings[`mHingeAxis${side}`] = axis;
        settings[`mNormalAxis${side}`] = normal;
      }
    }
    return settings.Create(...bodies);
  });
}
