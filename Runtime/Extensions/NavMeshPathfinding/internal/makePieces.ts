import { lerp, type RuntimeObject, toRadians } from '@runtime/engine';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { is3D, isModel } from '../../internal/objectKinds';
import type { Area } from '../../internal/Terrain';
import type { NavSettings } from './NavGeometry';
import type { Prism } from './planFloors';
import type { Polygon } from './subtractPolygons';
import { type Corner, type Facing, TriangleList } from './TriangleList';

export interface Extent extends Area {
  lowest: number;
  highest: number;
}
export const nowhere: Extent = {
  ...{ left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity },
  ...{ lowest: Infinity, highest: -Infinity },
};
export function include(extent: Extent, other: Extent): void {
  extent.left = Math.min(extent.left, other.left);
  extent.top = Math.min(extent.top, other.top);
  extent.right = Math.max(extent.right, other.right);
  extent.bottom = Math.max(extent.bottom, other.bottom);
  extent.lowest = Math.min(extent.lowest, other.lowest);
  extent.highest = Math.max(extent.highest, other.highest);
}

/** A 3D object, or a hit box of another one. */
export interface Piece extends Extent {
  /** What makes it different from others. */
  name: string;
  owner: RuntimeObject;
  /** Nine numbers for each triangle. */
  triangles: readonly number[];
  /** The same shape, if it is that simple. */
  prism: Prism | null;
}
export interface PieceOptions {
  /** Of models. The others are boxes. */
  usesMesh: boolean;
  meshName: string;
  isObstacleOnly: boolean;
  /** For 2D objects, which are obstacles otherwise. */
  isFlatFloor: boolean;
}

const addToHash = (hash: number, value: number): number =>
  Math.imul(hash ^ Math.round(value * 4), 0x01000193) ^ (hash >>> 15);

/** Changes when the object is moved, turned, flipped or resized, or gets another shape. */
export function getPlacementHash(object: RuntimeObject, meshName = ''): number {
  // A tile map can change its tiles in place, and an animation its collision mask.
  if (!is3D(object))
    return object.getHitBoxes().reduce((hash, polygon) => polygon.reduce(addToHash, hash), object.id);
  const values = [object.id, object.angle, object.getRotationX(), object.getRotationY()];
  const { min, max } = object.getLocalBox();
  values.push(...min, ...max);
  values.push(object.getCenterXInScene(), object.getCenterYInScene(), object.getCenterZInScene());
  if (isModel(object)) values.push(object.getShapeNumber(meshName));
  return values.reduce(addToHash, 1);
}

/** Returns the function from the frame of an object, around its center, to the scene. */
function getTransform(object: RuntimeObject3D): (x: number, y: number, z: number) => Corner {
  const makeTurn = (degrees: number) => {
    const [cos, sin] = [Math.cos(toRadians(degrees)), Math.sin(toRadians(degrees))];
    return (a: number, b: number): [number, number] => [a * cos - b * sin, a * sin + b * cos];
  };
  const aroundX = makeTurn(object.getRotationX());
  const aroundY = makeTurn(object.getRotationY());
  const aroundZ = makeTurn(object.angle);
  const center: Corner = [object.getCenterXInScene(), object.getCenterYInScene(), object.getCenterZInScene()];
  return (x, y, z) => {
    const [y1, z1] = aroundX(y, z);
    const [z2, x2] = aroundY(z1, x);
    const [x3, y3] = aroundZ(x2, y1);
    return [center[0] + x3, center[1] + y3, center[2] + z2];
  };
}

/** By the bits of their corners (1 is X, 2 is Y, 4 is Z), facing outward. */
const boxFaces = [
  [4, 5, 7, 6],
  [0, 2, 3, 1],
  [0, 1, 5, 4],
  [2, 6, 7, 3],
  [0, 4, 6, 2],
  [1, 3, 7, 5],
];
const mostSlices = 50;

function toOutline(corners: readonly Corner[], scaleY: number): Polygon {
  return corners.map(([x, y]) => [x, y / scaleY]);
}
/** None without triangles. */
function toPieces(owner: RuntimeObject, { values }: TriangleList, prism: Prism | null): Piece[] {
  if (values.length === 0) return [];
  const extent = { ...nowhere };
  for (let index = 0; index < values.length; index += 3) {
    const [x, y, z] = [values[index]!, values[index + 1]!, values[index + 2]!];
    include(extent, { left: x, top: y, right: x, bottom: y, lowest: z, highest: z });
  }
  const name = [values.reduce(addToHash, 1), ...Object.values(extent)].join();
  return [{ ...extent, name, owner, triangles: values, prism }];
}

/** One for each hit box. Tile maps have many: when one tile changes, the mesh is built again only there. */
function makeFlatPieces(object: RuntimeObject, isFloor: boolean, settings: NavSettings, scaleY: number) {
  const top = isFloor ? 0 : settings.stairHeightMax + settings.walkableDepth;
  return object.getHitBoxes().flatMap((polygon) => {
    // An obstacle is a ceiling that is too low to pass under, and too high to step on.
    const corners = Array.from(
      { length: polygon.length / 2 },
      (_, index): Corner => [polygon[2 * index]!, polygon[2 * index + 1]!, top / 2],
    );
    const triangles = new TriangleList(scaleY);
    triangles.addPolygon(corners, isFloor ? 'up' : 'down');
    return toPieces(object, triangles, { outline: toOutline(corners, scaleY), bottom: 0, top, isFloor });
  });
}

function makeBox(object: RuntimeObject3D, facing: Facing, walkableDepth: number, scaleY: number): Piece[] {
  const toScene = getTransform(object);
  const { min, max } = object.getLocalBox();
  // It can stand on any of its sides.
  const [centerX, centerY] = toScene(0, 0, 0);
  const slantOf = (axis: number) => {
    const [x, y] = toScene(+(axis === 1), +(axis === 2), +(axis === 4));
    return Math.hypot(x - centerX, y - centerY);
  };
  const [up, along, across] = [4, 1, 2].sort((a, b) => slantOf(a) - slantOf(b)) as [number, number, number];
  const cornerAt = (bits: number, height = bits & up ? 1 : 0) => {
    const at = (axis: number, from: number, to: number) =>
      lerp(from, to, axis === up ? height : bits & axis ? 1 : 0);
    return toScene(at(1, min.x, max.x), at(2, min.y, max.y), at(4, min.z, max.z));
  };
  const getLevel = (height: number) =>
    [0, along, along + across, across].map((bits) => cornerAt(bits, height));

  const triangles = new TriangleList(scaleY);
  for (const face of boxFaces)
    triangles.addPolygon(
      face.map((bits) => cornerAt(bits)),
      facing,
    );
  const [bottom, top] = [0, up].map((bits) => cornerAt(bits)[2]).sort((a, b) => a - b) as [number, number];
  // Recast only knows surfaces: without these ceilings, it would find a room inside a tall box.
  const slices = Math.min(mostSlices, Math.ceil((2 * (top - bottom)) / walkableDepth));
  for (let slice = 1; slice < slices; slice++) triangles.addPolygon(getLevel(slice / slices), 'down');
  const prism = { outline: toOutline(getLevel(0), scaleY), bottom, top, isFloor: facing !== 'down' };
  return toPieces(object, triangles, slantOf(up) < 1e-5 ? prism : null);
}

export function makePieces(
  object: RuntimeObject,
  { usesMesh, meshName, isObstacleOnly, isFlatFloor }: PieceOptions,
  settings: NavSettings,
  scaleY: number,
): Piece[] {
  if (!is3D(object)) return makeFlatPieces(object, isFlatFloor, settings, scaleY);
  const facing = isObstacleOnly ? 'down' : undefined;
  if (!usesMesh || !isModel(object)) return makeBox(object, facing, settings.walkableDepth, scaleY);
  const triangles = new TriangleList(scaleY);
  triangles.addTriangles(object.getTriangles(meshName), facing, getTransform(object));
  return toPieces(object, triangles, null);
}
