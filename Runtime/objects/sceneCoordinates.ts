/** Children of custom objects have coordinates of their own. These find where they are in the scene. */
import type { Polygon } from '../collisions/polygons';
import type { RuntimeObject } from './RuntimeObject';

/** The object itself, or the custom object of the scene that it is a part of. */
export function getSceneObject(object: RuntimeObject): RuntimeObject {
  const parent = object.getParent();
  return parent ? getSceneObject(parent) : object;
}

export function toScene(object: RuntimeObject, x: number, y: number): { x: number; y: number } {
  const parent = object.getParent();
  if (!parent) return { x, y };
  const outside = parent.toOutside(x, y);
  return toScene(parent, outside.x, outside.y);
}
export function fromScene(object: RuntimeObject, x: number, y: number): { x: number; y: number } {
  const parent = object.getParent();
  if (!parent) return { x, y };
  const outside = fromScene(parent, x, y);
  return parent.toInside(outside.x, outside.y);
}

export function placePolygon(
  polygon: Polygon,
  place: (x: number, y: number) => { x: number; y: number },
): Polygon {
  const placed: Polygon = [];
  for (let i = 0; i < polygon.length; i += 2) {
    const { x, y } = place(polygon[i]!, polygon[i + 1]!);
    placed.push(x, y);
  }
  return placed;
}

export type Bounds = [left: number, top: number, right: number, bottom: number];

export const getCorners = (...[left, top, right, bottom]: Bounds): Polygon => [
  ...[left, top, right, top],
  ...[right, bottom, left, bottom],
];
export function getBounds(polygon: Polygon): Bounds {
  const xs = polygon.filter((_, i) => i % 2 === 0);
  const ys = polygon.filter((_, i) => i % 2 === 1);
  return [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)];
}

/** At least the hit boxes that touch an area of the scene. */
export function getSceneHitBoxes(object: RuntimeObject, ...area: Bounds): readonly Polygon[] {
  const sceneObject = getSceneObject(object);
  if (!sceneObject.isNear(...area)) return [];
  if (sceneObject === object) return object.getHitBoxesAround(...area);
  const ownArea = getBounds(placePolygon(getCorners(...area), (x, y) => fromScene(object, x, y)));
  if (!object.isNear(...ownArea)) return [];
  return object
    .getHitBoxesAround(...ownArea)
    .map((box) => placePolygon(box, (x, y) => toScene(object, x, y)));
}
