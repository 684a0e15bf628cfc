import { Box3, type Object3D, Raycaster, Vector3 } from 'three';
import { castRay, isPointInPolygon, type RuntimeObject, type RuntimeScene } from '../engine';
import type { RaycastHit, RaycastRequest } from './messages';

/** The 3D object that renders an object; null for 2D ones. */
export function getView3D(object: RuntimeObject): Object3D | null {
  const view = (object.renderer as { view?: { isObject3D?: boolean } } | null)?.view;
  return view?.isObject3D ? (view as Object3D) : null;
}

/** The 3D renderer has Y going up. */
const flip = ({ x, y, z }: Vector3): Vector3 => new Vector3(x, -y, z);

/** The bounding box of the objects, in scene coordinates. */
export function getBox(objects: readonly RuntimeObject[]): Box3 {
  const box = new Box3();
  for (const object of objects) {
    const view = getView3D(object);
    if (view) {
      const { min, max } = new Box3().setFromObject(view);
      box.expandByPoint(flip(min)).expandByPoint(flip(max));
    } else {
      box.expandByPoint(new Vector3(object.getLeft(), object.getTop(), 0));
      box.expandByPoint(new Vector3(object.getRight(), object.getBottom(), 0));
    }
  }
  return box;
}

interface Hit {
  object: RuntimeObject;
  point: Vector3;
}

/** The first 3D object that a ray hits. */
export function findSurface(objects: readonly RuntimeObject[], from: Vector3, to: Vector3): Hit | null {
  const start = flip(from);
  const direction = flip(to).sub(start);
  const raycaster = new Raycaster(start, direction.clone().normalize(), 0, direction.length());
  let nearest: (Hit & { distance: number }) | null = null;
  for (const object of objects) {
    const view = getView3D(object);
    const hit = view && raycaster.intersectObject(view, true)[0];
    if (hit && (!nearest || hit.distance < nearest.distance))
      nearest = { object, point: flip(hit.point), distance: hit.distance };
  }
  return nearest;
}

/** Where a ray crosses the ground, on which 2D objects lie. */
export function findGround(from: Vector3, to: Vector3): Vector3 | null {
  const part = from.z / (from.z - to.z);
  return part > 0 && part < 1 ? from.clone().lerp(to, part) : null;
}

/** What users see at the end of a ray: a 3D object, or the 2D object in front of the others at that point. */
export function findSeenObject(
  objects: readonly RuntimeObject[],
  from: Vector3,
  to: Vector3,
): RuntimeObject | null {
  const surface = findSurface(objects, from, to);
  const ground = findGround(from, to);
  // The tolerance is for 2D objects that lie right on a floor, which doesn't hide them.
  const isGroundHidden = surface && ground && from.distanceTo(surface.point) < from.distanceTo(ground) - 1;
  if (!ground || isGroundHidden) return surface?.object ?? null;
  const { x, y } = ground;
  let front: RuntimeObject | null = null;
  for (const object of objects)
    if (!getView3D(object) && object.isPointNear(x, y) && (!front || object.isInFrontOf(front)))
      front = object;
  return front ?? surface?.object ?? null;
}

/** The first 2D object that a ray along the ground hits. */
function findFlatSurface(objects: readonly RuntimeObject[], from: Vector3, to: Vector3): Hit | null {
  let nearest: (Hit & { part: number }) | null = null;
  const margin = to.clone().sub(from).setLength(0.01);
  for (const object of objects) {
    if (getView3D(object)) continue;
    for (const polygon of object.getHitBoxes()) {
      // Such as a background. The ray may start on a surface, but not inside of one.
      if (isPointInPolygon(polygon, from.x - margin.x, from.y - margin.y)) continue;
      const part = castRay(polygon, from.x, from.y, to.x, to.y);
      if (part !== null && (!nearest || part < nearest.part))
        nearest = { object, point: from.clone().lerp(to, part), part };
    }
  }
  return nearest;
}

const toVector = ([x = 0, y = 0, z = 0]: number[]): Vector3 => new Vector3(x, y, z);

/** One result for each ray, in their order. */
export function raycast(scene: RuntimeScene, request: RaycastRequest): (RaycastHit | null)[] {
  const { includedObjectNames, excludedObjectNames, excludedInstanceUuids, mode, rays } = request;
  const objects = scene
    .getAllInstances()
    .filter(
      ({ name, persistentUuid }) =>
        (includedObjectNames?.includes(name) ?? true) &&
        !excludedObjectNames.includes(name) &&
        !excludedInstanceUuids.includes(persistentUuid),
    );
  const find = mode === '2d' ? findFlatSurface : findSurface;
  return rays.map(({ from, to, excludedInstanceUuid }) => {
    const candidates = excludedInstanceUuid
      ? objects.filter(({ persistentUuid }) => persistentUuid !== excludedInstanceUuid)
      : objects;
    const hit = find(candidates, toVector(from), toVector(to));
    if (!hit) return null;
    const { x, y, z } = hit.point;
    return { x, y, z, objectName: hit.object.name, instanceUuid: hit.object.persistentUuid };
  });
}
