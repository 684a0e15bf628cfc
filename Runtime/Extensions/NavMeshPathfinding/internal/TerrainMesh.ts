import type { NavMesh } from '@recast-navigation/core';
import { getFlatDistance } from '../../internal/getFlatDistance';
import type { Area } from '../../internal/Terrain';
import { recastLibrary } from '../recast-navigation';
import { type BuiltMesh, getRecastConfig, toRecastTriangles } from './buildMesh';
import { FloorHeights } from './FloorHeights';
import type { NavGeometry, NavSettings } from './NavGeometry';
import type { NavPoint } from './NavWalker';

interface Tile {
  x: number;
  y: number;
  isOutdated: boolean;
  floors: FloorHeights | null;
}

/** Small enough to be built within a frame. */
const cellsPerTile = 24;
/** How many tiles around a walker are kept built, and how many toward its goal. */
const margin = 3;
const longestWay = 24;
/** With the polygons of a tile, they share the 22 bits of a polygon reference. */
const mostTiles = 2 ** 12;
const mostPolygons = 2 ** 10;

const keyOf = (x: number, y: number) => `${x} ${y}`;

/** The mesh of a level with endless terrain. It grows around the walkers, and follows changes a tile at a time. */
export class TerrainMesh implements BuiltMesh {
  readonly navMesh: NavMesh;
  readonly settings: NavSettings;
  /** The oldest first. */
  private readonly tiles = new Map<string, Tile>();
  private readonly config;
  private readonly tileSize: number;
  /** How far around a tile the geometry shapes it. */
  private readonly border: number;
  private readonly unsubscribes: (() => void)[];

  constructor(private readonly geometry: NavGeometry) {
    const recast = recastLibrary.api!;
    const { settings, terrains } = geometry;
    const step = Math.max(...terrains.map(({ terrain }) => terrain.getStep()));
    const cellSize = Math.max(1, settings.cellSize, step / 4);
    const cellDepth = Math.max(1, settings.cellDepth, step / 8);
    // Characters who couldn't climb a block would be caught by the first slope.
    const stairHeightMax = Math.max(settings.stairHeightMax, step + 2 * cellDepth);
    this.settings = { ...settings, cellSize, cellDepth, stairHeightMax };
    this.tileSize = cellsPerTile * cellSize;
    this.config = recast.buildTiledNavMeshRcConfig({
      recastConfig: {
        ...recast.recastConfigDefaults,
        ...getRecastConfig(this.settings),
        tileSize: cellsPerTile,
      },
      navMeshBounds: [
        [0, 0, 0],
        [this.tileSize, 1, this.tileSize],
      ],
    }).config;
    this.border = this.config.borderSize * cellSize;

    this.navMesh = new recast.NavMesh();
    const parameters = recast.NavMeshParams.create({
      orig: { x: 0, y: 0, z: 0 },
      tileWidth: this.tileSize,
      tileHeight: this.tileSize,
      maxTiles: mostTiles,
      maxPolys: mostPolygons,
    });
    this.navMesh.initTiled(parameters);
    recast.Raw.destroy(parameters.raw);
    this.unsubscribes = terrains.map(({ terrain }) => terrain.onChanged((area) => this.invalidate(area)));
  }
  dispose(): void {
    for (const unsubscribe of this.unsubscribes) unsubscribe();
    recastLibrary.api!.Raw.destroy(this.config);
    this.navMesh.destroy();
  }

  findFloor(x: number, y: number, z: number, tolerance: number): number {
    return this.tiles.get(keyOf(this.toTile(x), this.toTile(y)))?.floors?.find(x, y, z, tolerance) ?? z;
  }

  cover(from: NavPoint, to: NavPoint, withDetours: boolean): void {
    const aside = withDetours ? margin - 1 : 0;
    const steps = (2 * getFlatDistance(from, to)) / this.tileSize;
    if (!Number.isFinite(steps)) return;
    for (let step = 0; step <= Math.min(Math.ceil(steps), 2 * longestWay); step++) {
      const share = step < steps ? step / steps : 1;
      const x = this.toTile(from.x + (to.x - from.x) * share);
      const y = this.toTile(from.y + (to.y - from.y) * share);
      for (let row = y - aside; row <= y + aside; row++)
        for (let column = x - aside; column <= x + aside; column++)
          if (!this.tiles.has(keyOf(column, row))) this.buildTile(column, row);
    }
  }

  /** Builds the missing or outdated tile that is nearest to a walker. */
  follow(positions: readonly NavPoint[]): boolean {
    const centers = new Map<string, [number, number]>();
    for (const { x, y } of positions)
      if (Number.isFinite(x + y))
        centers.set(keyOf(this.toTile(x), this.toTile(y)), [this.toTile(x), this.toTile(y)]);
    for (let ring = 0; ring <= margin; ring++)
      for (const [centerX, centerY] of centers.values())
        for (let y = centerY - ring; y <= centerY + ring; y++) {
          const stride = Math.abs(y - centerY) === ring ? 1 : 2 * ring;
          for (let x = centerX - ring; x <= centerX + ring; x += stride) {
            if (this.tiles.get(keyOf(x, y))?.isOutdated === false) continue;
            this.buildTile(x, y);
            return true;
          }
        }
    for (const { x, y, isOutdated } of this.tiles.values()) {
      if (!isOutdated) continue;
      this.buildTile(x, y);
      return true;
    }
    return false;
  }

  private toTile(position: number): number {
    return Math.floor(position / this.tileSize);
  }
  private getArea(x: number, y: number, border: number): Area {
    const { tileSize } = this;
    return {
      left: x * tileSize - border,
      top: y * tileSize - border,
      right: (x + 1) * tileSize + border,
      bottom: (y + 1) * tileSize + border,
    };
  }
  private invalidate(changed: Area | null): void {
    const { scaleY } = this.geometry;
    for (const tile of this.tiles.values()) {
      const { left, top, right, bottom } = this.getArea(tile.x, tile.y, this.border);
      tile.isOutdated ||=
        !changed ||
        (changed.left < right &&
          changed.right > left &&
          changed.top < bottom * scaleY &&
          changed.bottom > top * scaleY);
    }
  }

  private removeTile({ x, y }: Pick<Tile, 'x' | 'y'>): void {
    this.tiles.delete(keyOf(x, y));
    const reference = this.navMesh.getTileRefAt(x, y, 0);
    if (reference) this.navMesh.removeTile(reference);
  }
  private buildTile(x: number, y: number): void {
    this.removeTile({ x, y });
    if (this.tiles.size >= mostTiles) this.removeTile(this.tiles.values().next().value!);
    const tile: Tile = { x, y, isOutdated: false, floors: null };
    this.tiles.set(keyOf(x, y), tile);
    const triangles = this.geometry.getTrianglesIn(this.getArea(x, y, this.border));
    if (triangles.length === 0) return;

    const recast = recastLibrary.api!;
    const { positions, indices, min, max } = toRecastTriangles(triangles);
    const { left, top, right, bottom } = this.getArea(x, y, 0);
    const { cellDepth } = this.settings;
    const corners = new recast.VerticesArray();
    const faces = new recast.TrianglesArray();
    const index = new recast.RecastChunkyTriMesh();
    corners.copy(positions);
    faces.copy(indices);
    index.init(corners, faces, indices.length / 3, 256);
    const built = recast.generateTileNavMeshData(corners, faces, this.config, index, {
      x,
      y,
      bmin: [left, min.z - cellDepth, top],
      bmax: [right, max.z + cellDepth, bottom],
    });
    for (const made of [corners, faces, index]) made.destroy();
    if (!built.success || !built.data) return;
    const { status } = this.navMesh.addTile(built.data, recast.Detour.DT_TILE_FREE_DATA, 0);
    if (recast.statusFailed(status)) built.data.destroy();
    else tile.floors = new FloorHeights(triangles, min, max, 8);
  }
}
