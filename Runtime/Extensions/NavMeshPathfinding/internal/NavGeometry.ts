import { lerp, type RuntimeObject, toRadians } from '@runtime/engine';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { is3D, isModel } from '../../internal/objectKinds';
import { type Area, getTerrain, type Terrain } from '../../internal/Terrain';
import type { Prism } from './planFloors';
import { isInside, type Polygon } from './subtractPolygons';

type Corner = readonly [x: number, y: number, z: number];

/** Pixels and degrees. */
export interface NavSettings {
  cellSize: number;
  cellDepth: number;
  slopeMaxAngle: number;
  stairHeightMax: number;
  walkableRadius: number;
  walkableDepth: number;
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

/**
 * Where a level has no floor, its ground grows to wherever walkers are or go. Returns the same area if it reaches far
 * enough around a point already.
 */
export function growGround(ground: Area | null, x: number, y: number, margin: number): Area {
  const { left, top, right, bottom } = ground ?? { left: x, top: y, right: x, bottom: y };
  if (ground && Math.min(x - left, y - top, right - x, bottom - y) >= margin / 2) return ground;
  return {
    left: Math.min(left, x - margin),
    top: Math.min(top, y - margin),
    right: Math.max(right, x + margin),
    bottom: Math.max(bottom, y + margin),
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
const farthest = 1e7;
const everywhere: Polygon = [
  [-farthest, -farthest],
  [farthest, -farthest],
  [farthest, farthest],
  [-farthest, farthest],
];

interface Extent extends Area {
  lowest: number;
  highest: number;
}
const nowhere: Extent = {
  ...{ left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity },
  ...{ lowest: Infinity, highest: -Infinity },
};
function include(extent: Extent, other: Extent): void {
  extent.left = Math.min(extent.left, other.left);
  extent.top = Math.min(extent.top, other.top);
  extent.right = Math.max(extent.right, other.right);
  extent.bottom = Math.max(extent.bottom, other.bottom);
  extent.lowest = Math.min(extent.lowest, other.lowest);
  extent.highest = Math.max(extent.highest, other.highest);
}

/** A 3D object, or a hit box of another one. */
interface Piece extends Extent {
  /** What makes it different from others. */
  name: string;
  owner: RuntimeObject;
  /** Nine numbers for each triangle. */
  triangles: readonly number[];
  /** The same shape, if it is that simple. */
  prism: Prism | null;
}
/** The pieces of each object, and what they depend on. Those of a large model take long to make. */
export type KnownPieces = WeakMap<RuntimeObject, { key: string; pieces: readonly Piece[] }>;

/** The triangles that a navigation mesh is built from. Only those that face up can be walked on. */
export class NavGeometry {
  /** By their names: two levels differ where these do. */
  readonly pieces = new Map<string, Piece>();
  /** It has no end, so that what has been built stays right. Its extent says how far the level reaches. */
  ground: Extent | null = null;
  /** They are asked for their triangles area by area. */
  readonly terrains: { terrain: Terrain; isObstacleOnly: boolean }[] = [];
  /** Of the piece that is being made. */
  private triangles: number[] = [];

  constructor(
    readonly settings: NavSettings,
    /** The mesh is built in a space where Y is divided by this. */
    readonly scaleY = 1,
    /** A level that is built again and again keeps them: most objects stay as they are. */
    private readonly known: KnownPieces = new WeakMap(),
  ) {}

  addGround({ left, top, right, bottom }: Area, z: number): void {
    const { scaleY } = this;
    this.ground = { left, top: top / scaleY, right, bottom: bottom / scaleY, lowest: z, highest: z };
  }

  addObject(
    object: RuntimeObject,
    { usesMesh = true, meshName = '', isObstacleOnly = false, isFlatFloor = false } = {},
  ): void {
    const terrain = getTerrain(object);
    if (terrain) {
      this.terrains.push({ terrain, isObstacleOnly });
      return;
    }
    const { stairHeightMax, walkableDepth } = this.settings;
    const key = [
      ...[getPlacementHash(object, meshName), usesMesh, meshName, isObstacleOnly, isFlatFloor],
      ...[this.scaleY, stairHeightMax, walkableDepth],
    ].join();
    const makePieces = () => {
      if (!is3D(object)) return this.makeFlatPieces(object, isFlatFloor);
      if (!usesMesh || !isModel(object)) return this.finishPiece(object, this.addBox(object, isObstacleOnly));
      this.addTriangles(object.getTriangles(meshName), isObstacleOnly, getTransform(object));
      return this.finishPiece(object);
    };
    const known = this.known.get(object);
    const pieces = known?.key === key ? known.pieces : makePieces();
    if (pieces !== known?.pieces) this.known.set(object, { key, pieces });
    for (const piece of pieces) this.pieces.set(piece.name, piece);
  }
  private toOutline(values: ArrayLike<number>): Polygon {
    return Array.from({ length: values.length / 2 }, (_, index) => [
      values[2 * index]!,
      values[2 * index + 1]! / this.scaleY,
    ]);
  }
  /** None without triangles. */
  private finishPiece(owner: RuntimeObject, prism: Prism | null = null): Piece[] {
    const { triangles } = this;
    if (triangles.length === 0) return [];
    this.triangles = [];
    const extent = { ...nowhere };
    for (let index = 0; index < triangles.length; index += 3) {
      const [x, y, z] = [triangles[index]!, triangles[index + 1]!, triangles[index + 2]!];
      include(extent, { left: x, top: y, right: x, bottom: y, lowest: z, highest: z });
    }
    const name = [triangles.reduce(addToHash, 1), ...Object.values(extent)].join();
    return [{ ...extent, name, owner, triangles, prism }];
  }

  getExtent(): Extent {
    const extent = { ...(this.ground ?? nowhere) };
    for (const piece of this.pieces.values()) include(extent, piece);
    return extent;
  }
  /** Whether a point of the mesh's space is inside of something. */
  isSolidAt(x: number, y: number, z: number): boolean {
    for (const { left, top, right, bottom, prism } of this.pieces.values())
      if (x >= left && x <= right && y >= top && y <= bottom && prism && z >= prism.bottom && z < prism.top)
        if (isInside(prism.outline, x, y)) return true;
    return false;
  }
  /** What reaches into an area of the mesh's space. Null if not all of it is upright. */
  getPrismsIn({ left, top, right, bottom }: Area): Prism[] | null {
    if (this.terrains.length > 0) return null;
    const prisms: Prism[] = [];
    const { ground } = this;
    if (ground)
      prisms.push({ outline: everywhere, bottom: ground.lowest, top: ground.lowest, isFloor: true });
    for (const piece of this.pieces.values()) {
      if (piece.left > right || piece.right < left || piece.top > bottom || piece.bottom < top) continue;
      if (!piece.prism) return null;
      prisms.push(piece.prism);
    }
    return prisms;
  }
  /** The triangles that may reach into an area of the mesh's space, with those of the terrains. */
  getTrianglesIn({ left, top, right, bottom }: Area): number[] {
    const { scaleY } = this;
    const part = new NavGeometry(this.settings, scaleY);
    for (const piece of this.pieces.values()) {
      if (piece.left > right || piece.right < left || piece.top > bottom || piece.bottom < top) continue;
      const at = piece.triangles;
      for (let a = 0; a < at.length; a += 9)
        if (
          Math.min(at[a]!, at[a + 3]!, at[a + 6]!) <= right &&
          Math.max(at[a]!, at[a + 3]!, at[a + 6]!) >= left &&
          Math.min(at[a + 1]!, at[a + 4]!, at[a + 7]!) <= bottom &&
          Math.max(at[a + 1]!, at[a + 4]!, at[a + 7]!) >= top
        )
          part.triangles.push(...at.slice(a, a + 9));
    }
    const inScene = { left, top: top * scaleY, right, bottom: bottom * scaleY };
    for (const { terrain, isObstacleOnly } of this.terrains)
      part.addTriangles(terrain.getFlatFaces(inScene), isObstacleOnly);
    if (this.ground) part.addFloor(inScene, this.ground.lowest);
    return part.triangles;
  }

  private addFloor({ left, top, right, bottom }: Area, z: number): void {
    this.addPolygon(
      [
        [left, top, z],
        [right, top, z],
        [right, bottom, z],
        [left, bottom, z],
      ],
      false,
    );
  }
  private addTriangles(
    values: ArrayLike<number>,
    facesDown: boolean,
    toScene = (x: number, y: number, z: number): Corner => [x, y, z],
  ): void {
    const cornerAt = (index: number) => toScene(values[index]!, values[index + 1]!, values[index + 2]!);
    for (let index = 0; index < values.length; index += 9)
      this.addPolygon([cornerAt(index), cornerAt(index + 3), cornerAt(index + 6)], facesDown);
  }

  /** A floor on the ground, or a ceiling too low to pass under, and too high to step on. */
  private makeFlatPieces(object: RuntimeObject, isFloor: boolean): Piece[] {
    const z = isFloor ? 0 : (this.settings.stairHeightMax + this.settings.walkableDepth) / 2;
    return object.getHitBoxes().flatMap((polygon) => {
      const corners = Array.from(
        { length: polygon.length / 2 },
        (_, index): Corner => [polygon[2 * index]!, polygon[2 * index + 1]!, z],
      );
      this.addPolygon(corners, !isFloor, isFloor);
      // Tile maps have many: when one tile changes, the mesh is built again only there.
      return this.finishPiece(object, {
        outline: this.toOutline(polygon),
        bottom: 0,
        top: isFloor ? 0 : 2 * z,
        isFloor,
      });
    });
  }

  private addBox(object: RuntimeObject3D, isObstacleOnly: boolean): Prism | null {
    const toScene = getTransform(object);
    const { min, max } = object.getLocalBox();
    // It can stand on any of its sides.
    const [centerX, centerY] = toScene(0, 0, 0);
    const slantOf = (axis: number) => {
      const [x, y] = toScene(+(axis === 1), +(axis === 2), +(axis === 4));
      return Math.hypot(x - centerX, y - centerY);
    };
    const [up, ...others] = [4, 1, 2].sort((a, b) => slantOf(a) - slantOf(b)) as [number, number, number];
    const base = [0, others[0], others[0] + others[1], others[1]];
    const cornerAt = (bits: number, height = bits & up ? 1 : 0) => {
      const at = (axis: number, from: number, to: number) =>
        lerp(from, to, axis === up ? height : bits & axis ? 1 : 0);
      return toScene(at(1, min.x, max.x), at(2, min.y, max.y), at(4, min.z, max.z));
    };
    for (const face of boxFaces)
      this.addPolygon(
        face.map((bits) => cornerAt(bits)),
        isObstacleOnly,
      );
    const [bottom, top] = [0, up].map((bits) => cornerAt(bits)[2]).sort((a, b) => a - b) as [number, number];
    // Recast only knows surfaces: without these ceilings, it would find a room inside a tall box.
    const slices = Math.min(mostSlices, Math.ceil((2 * (top - bottom)) / this.settings.walkableDepth));
    for (let slice = 1; slice < slices; slice++)
      this.addPolygon(
        base.map((bits) => cornerAt(bits, slice / slices)),
        true,
      );
    const outline = this.toOutline(base.flatMap((bits) => cornerAt(bits).slice(0, 2)));
    return slantOf(up) < 1e-5 ? { outline, bottom, top, isFloor: !isObstacleOnly } : null;
  }

  /** It has to be convex. By default, it faces where the order of its corners says. */
  private addPolygon(corners: readonly Corner[], facesDown: boolean, facesUp = false): void {
    for (let index = 2; index < corners.length; index++) {
      const [a, b, c] = [corners[0]!, corners[index - 1]!, corners[index]!];
      const upward = (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0]);
      if (!Number.isFinite(upward + a[2] + b[2] + c[2])) continue;
      const isTurned = (facesDown && upward > 0) || (facesUp && upward < 0);
      for (const [x, y, z] of isTurned ? [a, c, b] : [a, b, c]) this.triangles.push(x, y / this.scaleY, z);
    }
  }
}
