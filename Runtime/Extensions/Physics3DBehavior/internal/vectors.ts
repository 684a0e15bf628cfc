/*
 * Converts between the engine's objects, Jolt's values and the vectors and quaternions of
 * three.js, so that physics code can compute with one kind of value. The axes are x forward, y
 * right and z up.
 */
import { toRadians } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { Euler, Quaternion, Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';

export const zero: Vector3Like = { x: 0, y: 0, z: 0 };
export const forward: Vector3Like = { x: 1, y: 0, z: 0 };
export const right: Vector3Like = { x: 0, y: 1, z: 0 };
export const up: Vector3Like = { x: 0, y: 0, z: 1 };

/** Copies a vector that Jolt has returned: its next call overwrites it. */
export const readVector = (vector: Jolt.Vec3 | Jolt.RVec3, factor = 1): Vector3 =>
  new Vector3(vector.GetX() * factor, vector.GetY() * factor, vector.GetZ() * factor);
/**
 * The four numbers are copied into the target, so passing one avoids a new object per call.
 */
export const readRotation = (rotation: Jolt.Quat, target = new Quaternion()): Quaternion =>
  target.set(rotation.GetX(), rotation.GetY(), rotation.GetZ(), rotation.GetW());

/**
 * Works on a copy because applyQuaternion changes its vector in place. A quarter turn around z
 * takes (1, 0, 0) to (0, 1, 0).
 */
export const rotate = (vector: Vector3Like, rotation: Quaternion): Vector3 =>
  new Vector3().copy(vector).applyQuaternion(rotation);

/** One value that isn't finite would spread to every body that it touches. */
export const isFiniteVector = ({ x, y, z }: Vector3Like): boolean => Number.isFinite(x + y + z);

export const getCenter = (object: RuntimeObject3D): Vector3 =>
  new Vector3(object.getCenterXInScene(), object.getCenterYInScene(), object.getCenterZInScene());
/**
 * Angles come in degrees. With 'ZYX', a vector is turned around x first, then y, then z.
 */
export const getRotation = (object: RuntimeObject3D): Quaternion =>
  new Quaternion().setFromEuler(
    new Euler(
      toRadians(object.getRotationX()),
      toRadians(object.getRotationY()),
      toRadians(object.angle),
      'ZYX',
    ),
  );
export const getSize = (object: RuntimeObject3D): Vector3 =>
  new Vector3(object.getWidth(), object.getHeight(), object.getDepth());
