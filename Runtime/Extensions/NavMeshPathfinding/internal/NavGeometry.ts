import { type RuntimeObject, toRadians } from '@runtime/engine';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { is3D, isModel } from '../../internal/objectKinds';
import { type Area, getTerrain, type Terrain } from '../../internal/Terrain';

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

/** Changes when the object is moved, turned or resized, or gets another shape. */
export function getPlacementHash(object: RuntimeObject, meshName = ''): number {
  // A tile map can change its tiles in place, and an animation its collision mask.
  if (!is3D(object))
    return object.getHitBoxes().reduce((hash, polygon) => polygon.reduce(addToHash, hash), object.id);
  const values = [object.id, object.x, object.y, object.angle, object.getWidth(), object.getHeight()];
  values.push(object.getZ(), object.getDepth(), object.getRotationX(), object.getRotationY());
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

/** The triangles that a navigation mesh is built from. Only those that face up can be walked on. */
export class NavGeometry {
  /** Nine numbers for each triangle. */
  readonly triangles: number[] = [];
  /**
   * Where the ground, each 3D object and each hit box of the others is, by what makes it different from others: two levels
   * differ where these do.
   */
  readonly pieces = new Map<string, Area>();
  /** They are asked for their triangles area by area. */
  readonly terrains: { terrain: Terrain; isObstacleOnly: boolean }[] = [];

  constructor(
    readonly settings: NavSettings,
    /** The mesh is built in a space where Y is divided by this. */
    readonly scaleY = 1,
  ) {}

  addGround(left: number, top: number, right: number, bottom: number, z: number): void {
    this.addPolygon(
      [
        [left, top, z],
        [right, top, z],
        [right, bottom, z],
        [left, bottom, z],
      ],
      false,
    );
    // One that has grown is the same ground in the middle.
    this.notePiece(this.triangles.length - 18, `ground ${z}`);
  }

  addObject(
    object: RuntimeObject,
    { usesMesh = true, meshName = '', isObstacleOnly = false, isFlatFloor = false } = {},
  ): void {
    if (!is3D(object)) {
      this.addFlatObject(object, isFlatFloor);
      return;
    }
    const first = this.triangles.length;
    const terrain = getTerrain(object);
    if (terrain) this.terrains.push({ terrain, isObstacleOnly });
    else if (usesMesh && isModel(object))
      this.addTriangles(object.getTriangles(meshName), isObstacleOnly, getTransform(object));
    else this.addBox(object, isObstacleOnly);
    this.notePiece(first);
  }
  private notePiece(first: number, name?: string): void {
    const { triangles } = this;
    if (first === triangles.length) return;
    const area = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity };
    let hash = 1;
    for (let index = first; index < triangles.length; index++)
      hash = Math.imul(hash ^ Math.round(triangles[index]! * 4), 0x01000193) ^ (hash >>> 15);
    for (let index = first; index < triangles.length; index += 3) {
      area.left = Math.min(area.left, triangles[index]!);
      area.top = Math.min(area.top, triangles[index + 1]!);
      area.right = Math.max(area.right, triangles[index]!);
      area.bottom = Math.max(area.bottom, triangles[index + 1]!);
    }
    this.pieces.set(name ?? [hash, ...Object.values(area)].join(), area);
  }

  /** The triangles that may reach into an area of the mesh's space, with those of the terrains. */
  getTrianglesIn({ left, top, right, bottom }: Area): number[] {
    const { triangles: at, scaleY } = this;
    const part = new NavGeometry(this.settings, scaleY);
    for (let a = 0; a < at.length; a += 9)
      if (
        Math.min(at[a]!, at[a + 3]!, at[a + 6]!) <= right &&
        Math.max(at[a]!, at[a + 3]!, at[a + 6]!) >= left &&
        Math.min(at[a + 1]!, at[a + 4]!, at[a + 7]!) <= bottom &&
        Math.max(at[a + 1]!, at[a + 4]!, at[a + 7]!) >= top
      )
        part.triangles.push(...at.slice(a, a + 9));
    const inScene = { left, top: top * scaleY, right, bottom: bottom * scaleY };
    for (const { terrain, isObstacleOnly } of this.terrains)
      part.addTriangles(terrain.getFlatFaces(inScene), isObstacleOnly);
    return part.triangles;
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
  private addFlatObject(object: RuntimeObject, isFloor: boolean): void {
    const z = isFloor ? 0 : (this.settings.stairHeightMax + this.settings.walkableDepth) / 2;
    for (const polygon of object.getHitBoxes()) {
      const first = this.triangles.length;
      const corners = Array.from(
        { length: polygon.length / 2 },
        (_, index): Corner => [polygon[2 * index]!, polygon[2 * index + 1]!, z],
      );
      this.addPolygon(corners, !isFloor, isFloor);
      // Tile maps have many: when one tile changes, the mesh is built again only there.
      this.notePiece(first);
    }
  }

  private addBox(object: RuntimeObject3D, isObstacleOnly: boolean): void {
    const toScene = getTransform(object);
    const cornerAt = (bits: number, height = bits & 4 ? 1 : 0) =>
      toScene(
        (bits & 1 ? object.getWidth() : 0) - object.getCenterX(),
        (bits & 2 ? object.getHeight() : 0) - object.getCenterY(),
        height * object.getDepth() - object.getCenterZ(),
      );
    for (const face of boxFaces)
      this.addPolygon(
        face.map((bits) => cornerAt(bits)),
        isObstacleOnly,
      );
    // Recast only knows surfaces: without these ceilings, it would find a room inside a tall box.
    const slices = Math.min(mostSlices, Math.ceil((2 * object.getDepth()) / this.settings.walkableDepth));
    for (let slice = 1; slice < slices; slice++)
      this.addPolygon(
        [0, 2, 3, 1].map((bits) => cornerAt(bits, slice / slices)),
        true,
      );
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
