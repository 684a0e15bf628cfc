import type Jolt from 'jolt-physics';
import { Quaternion, Vector3 } from 'three';

/** Copies a vector that Jolt has returned: its next call overwrites it. */
export const readVector = (vector: Jolt.Vec3 | Jolt.RVec3, factor = 1): Vector3 =>
  new Vector3(vector.GetX() * factor, vector.GetY() * factor, vector.GetZ() * factor);
export const readRotation = (rotation: Jolt.Quat, target = new Quaternion()): Quaternion =>
  target.set(rotation.GetX(), rotation.GetY(), rotation.GetZ(), rotation.GetW());
