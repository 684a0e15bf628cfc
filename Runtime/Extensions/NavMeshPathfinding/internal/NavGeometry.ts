import type { RuntimeObject } from '@runtime/engine';
import { type Area, getTerrain, type Terrain } from '../../internal/Terrain';
import { type Extent, getPlacementHash, include, makePieces, nowhere, type Piece } from './makePieces';
import type { Prism } from './planFloors';
import { isInside, toPolygon } from './subtractPolygons';
import { TriangleList } from './TriangleList';

/** Pixels and degrees. */
export interface NavSettings {
  cellSize: number;
  cellDepth: number;
  slopeMaxAngle: number;
  stairHeightMax: number;
  walkableRadius: number;
  walkableDepth: number;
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

const farthest = 1e7;
const everywhere = toPolygon({ left: -farthest, top: -farthest, right: farthest, bottom: farthest });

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
    const { settings, scaleY } = this;
    const options = { usesMesh, meshName, isObstacleOnly, isFlatFloor };
    const key = [
      ...[getPlacementHash(object, meshName), ...Object.values(options)],
      ...[scaleY, settings.stairHeightMax, settings.walkableDepth],
    ].join();
    const known = this.known.get(object);
    const pieces = known?.key === key ? known.pieces : makePieces(object, options, settings, scaleY);
    if (pieces !== known?.pieces) this.known.set(object, { key, pieces });
    for (const piece of pieces) this.pieces.set(piece.name, piece);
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
    const { scaleY, ground } = this;
    const list = new TriangleList(scaleY);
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
          list.values.push(...at.slice(a, a + 9));
    }
    const inScene = { left, top: top * scaleY, right, bottom: bottom * scaleY };
    for (const { terrain, isObstacleOnly } of this.terrains)
      list.addTriangles(terrain.getFlatFaces(inScene), isObstacleOnly ? 'down' : undefined);
    if (ground)
      list.addPolygon(
        toPolygon(inScene).map(([x, y]) => [x, y, ground.lowest]),
        'up',
      );
    return list.values;
  }
}
