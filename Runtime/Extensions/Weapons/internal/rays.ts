import type { RuntimeObject, RuntimeScene } from '@runtime/engine';
import { type Box3, Ray, Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import type { Model3DRuntimeObject } from '../../3D/Model3DRuntimeObject';
import { getStretch, type Triangles } from '../../internal/modelTriangles';
import { is3D, isModel } from '../../internal/objectKinds';
import { getCenter, getPlayer, getRotation, toVector } from '../../internal/space';
import { getTerrain } from '../../internal/Terrain';
import { TriangleTree } from './TriangleTree';

export interface RayHit {
  /** What the ray has met, and what that is a part of. Mostly the same. */
  part: RuntimeObject3D;
  object: RuntimeObject3D;
  position: Vector3;
  normal: Vector3;
  distance: number;
}

/** What rays pass through: weapons in hand, projectiles, corpses. */
export const ghostObjects = new WeakSet<RuntimeObject>();
/** For the parts of a body, the object that is hit in their place. */
export const bodyOwners = new WeakMap<RuntimeObject, RuntimeObject3D>();

/** A player stops shots even when events hide it from its own camera. */
export const isSolidObject = (object: RuntimeObject): object is RuntimeObject3D =>
  is3D(object) &&
  !object.wasDeleted() &&
  !ghostObjects.has(object) &&
  (!object.hidden || !!getPlayer(object));

/** By the triangles of each model. */
const trees = new WeakMap<Triangles, TriangleTree>();

type SurfaceHit = { distance: number; normal: Vector3Like } | null;

/** A ray that starts inside a box, such as a sky or a room, doesn't hit it. */
function hitBox(ray: Ray, box: Box3): SurfaceHit {
  const point = box.containsPoint(ray.origin) ? null : ray.intersectBox(box, new Vector3());
  if (!point) return null;
  const normal = new Vector3();
  let smallestGap = Number.POSITIVE_INFINITY;
  for (const axis of ['x', 'y', 'z'] as const) {
    const side = ray.direction[axis] > 0 ? -1 : 1;
    const gap = Math.abs(point[axis] - (side < 0 ? box.min : box.max)[axis]);
    if (gap >= smallestGap) continue;
    smallestGap = gap;
    normal.set(0, 0, 0)[axis] = side;
  }
  return { distance: point.distanceTo(ray.origin), normal };
}

/** A model's triangles are searched in its unit box, so that objects of all sizes can share them. */
function hitModel(ray: Ray, object: Model3DRuntimeObject, most: number, leavesModels: boolean): SurfaceHit {
  const triangles = object.getUnitTriangles();
  const tree = trees.get(triangles) ?? new TriangleTree(triangles);
  trees.set(triangles, tree);
  const stretch = getStretch(object);
  const reach = Math.min(most, ray.origin.length() + stretch.length());
  const way = ray.direction.clone().multiplyScalar(reach);
  // What stands on a flat floor rests slightly in it, and the position of an object is often on its own bottom.
  const isInBox = leavesModels && object.getLocalBox().expandByScalar(1).containsPoint(ray.origin);
  const start = ray.at(isInBox ? 0.01 : 0, new Vector3()).divide(stretch);
  const back = ray.direction.clone().multiplyScalar(-stretch.length()).divide(stretch);
  const isLeaving = isInBox && !!tree.findFirst(start, back)?.isBack;
  const hit = tree.findFirst(start, way.divide(stretch), isLeaving);
  if (!hit) return null;
  const [a, b, c] = hit.corners.map((corner) => corner.multiply(stretch)) as [Vector3, Vector3, Vector3];
  const normal = b.sub(a).cross(c.sub(a)).normalize();
  return { distance: reach * hit.share, normal: normal.dot(ray.direction) > 0 ? normal.negate() : normal };
}

function hitObject(ray: Ray, object: RuntimeObject3D, reach: number, leavesModels: boolean): SurfaceHit {
  const rotation = getRotation(object);
  const inverse = rotation.clone().invert();
  const local = new Ray(
    ray.origin.clone().sub(getCenter(object)).applyQuaternion(inverse),
    ray.direction.clone().applyQuaternion(inverse),
  );
  // Targets are hit as boxes too: their triangles move with their animations.
  const hit =
    isModel(object) && !object.findBehavior('Weapons::Shootable')
      ? hitModel(local, object, reach, leavesModels)
      : hitBox(local, object.getLocalBox());
  return hit && { ...hit, normal: toVector(hit.normal).applyQuaternion(rotation) };
}

/**
 * The first 3D object of a layer along a ray. Objects need no physics behavior to be hit. With `leavesModels`, a ray that
 * starts inside a solid part of a model passes the backs of its triangles, and so gets out of a floor or of its own object.
 */
export function castSceneRay(
  scene: RuntimeScene,
  layer: string,
  from: Vector3Like,
  direction: Vector3Like,
  reach: number,
  accepts: (object: RuntimeObject3D) => boolean = () => true,
  { leavesModels = false } = {},
): RayHit | null {
  const ray = new Ray(toVector(from), toVector(direction).normalize());
  if (!(ray.direction.lengthSq() > 0)) return null;
  const center = new Vector3();
  let closest: RayHit | null = null;
  for (const part of scene.getAllInstances()) {
    if (part.layer !== layer || !isSolidObject(part)) continue;
    const most: number = closest?.distance ?? reach;
    const terrain = getTerrain(part);
    center.set(part.getCenterXInScene(), part.getCenterYInScene(), part.getCenterZInScene());
    const radius = Math.hypot(part.getWidth(), part.getHeight(), part.getDepth());
    if (!terrain && (ray.distanceSqToPoint(center) > radius ** 2 || center.distanceTo(from) > most + radius))
      continue;
    const object = bodyOwners.get(part) ?? part;
    if (!accepts(object)) continue;

    const hit = terrain
      ? terrain.castRay(from, ray.direction, most)
      : hitObject(ray, part, most, leavesModels);
    if (!hit || hit.distance > most) continue;
    const { distance, normal } = hit;
    closest = {
      part,
      object,
      distance,
      position: ray.at(distance, new Vector3()),
      normal: toVector(normal),
    };
  }
  return closest;
}
