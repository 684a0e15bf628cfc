import type { RuntimeObject } from '@runtime/engine';
import type { Vector3Like } from 'three';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';

export interface Area {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** Endless ground, like a voxel world: it answers queries instead of listing its triangles. In scene coordinates. */
export interface Terrain {
  /** The height of its steps, which is also its smallest detail. */
  getStep(): number;
  /** `direction` is a unit vector. */
  castRay(
    from: Vector3Like,
    direction: Vector3Like,
    reach: number,
  ): { distance: number; normal: Vector3Like } | null;
  /** How much of a move an object can make, sliding along walls. */
  limitMove(object: RuntimeObject3D, move: Vector3Like, stepHeight?: number): Vector3Like;
  /** How far an object has to rise to be out of the ground. */
  getBuriedDepth(object: RuntimeObject3D): number;
  /** Its floors and ceilings, nine numbers for each triangle. Only floors face up. */
  getFlatFaces(area: Area): number[];
  /** The listener gets null when all may have changed. Returns a function that unsubscribes. */
  onChanged(listener: (area: Area | null) => void): () => void;
}

export const getTerrain = (object: RuntimeObject): Terrain | null =>
  (object as { terrain?: Terrain }).terrain ?? null;
