import type { NavMesh, NavMeshQuery } from '@recast-navigation/core';
import { clamp, type RuntimeObject } from '@runtime/engine';
import { getFlatDistance } from '../../internal/getFlatDistance';
import type { Area } from '../../internal/Terrain';
import { recastLibrary } from '../recast-navigation';
import { FloorHeights } from './FloorHeights';
import type { NavGeometry, NavSettings } from './NavGeometry';
import type { NavPoint } from './NavWalker';
import { type FloorPiece, type Prism, planFloors } from './planFloors';
import { isInside } from './subtractPolygons';
import { toMeshData } from './toMeshData';

interface Tile {
  x: number;
  y: number;
  isOutdated: boolean;
  /** It was never built. */
  isNew: boolean;
  /** Ways would lead through walls, or miss a floor: more has changed than the places of moving obstacles. */
  isUrgent: boolean;
  /** Of the walkers that it was built for. */
  radius: number;
  /** Whether it is a raster. */
  isRough: boolean;
  floors: FloorHeights | null;
}

const unbuilt = { isOutdated: true, isNew: true, isUrgent: true, radius: 0, isRough: false, floors: null };

/** In cells. Small enough to be built within a frame; terrains have far more triangles than other levels. */
const levelTileLength = 64;
const terrainTileLength = 24;
/** For small walkers, who have more in the same area, and for slopes: beside them in a tile, narrow ways are lost. */
const fineTileLength = 32;
const smallRadius = 10;
/** In pixels, where levels have no terrain. */
const levelCellSize = 10;
const leastRasterCell = 5;
const largestRasterCell = 80;
/** In a tile: comparing the sides of more shapes that aren't upright rectangles would take too long. */
const mostSlanted = 200;
/** In cells: how far around a walker tiles are kept built, and how far toward its goal. */
const margin = 72;
const longestWay = 576;
/** For one that needs the whole way at once. On terrains, that would take too long. */
const longestWholeWay = 8192;
/** A level of no more tiles is built at once, so that all of its ways are known from the start. */
const mostTilesAtOnce = 200;
/** As many as a door touches, so that walkers know at once that it is open. */
const mostMovedAtOnce = 4;
/** With the polygons of a tile, they share the 22 bits of a polygon reference. */
const mostTiles = 2 ** 12;
const mostPolygons = 2 ** 10;
/** How many polygons the search for a way can visit. */
const mostNodes = 2 ** 14;
/** How finely corners are stored, along the side of a tile. */
const unitsPerTile = 2 ** 15;
/** In pixels: who is just as wide as a way fits through. */
const tolerance = 0.5;
/** Recast stores heights in 13 bits. */
const mostLevels = 8000;
/** In cells. Recast has 32 bits for a position: farther away, it would write outside of its memory. */
const farthestTile = 2 ** 20;
/** In cells. Whoever is wider finds ways as if they weren't: around each tile, so much more has to be built. */
const widestWalker = 100;

const keyOf = (x: number, y: number) => x * 2 ** 24 + y;

const touches = (one: Area, other: Area): boolean =>
  one.left < other.right && one.right > other.left && one.top < other.bottom && one.bottom > other.top;

const isUpright = (outline: Prism['outline']): boolean =>
  outline.every(([x, y], index) => {
    const [nextX, nextY] = outline[(index + 1) % outline.length]!;
    return Math.abs(x - nextX) < 1e-6 || Math.abs(y - nextY) < 1e-6;
  });

function toRecastTriangles(triangles: readonly number[]) {
  let [lowest, highest] = [Infinity, -Infinity];
  // Recast has Y going up. Swapping two axes mirrors the triangles, so their corners are swapped too.
  const positions = new Float32Array(triangles.length);
  const indices = new Int32Array(triangles.length / 3);
  for (let corner = 0; corner < indices.length; corner++) {
    const z = triangles[3 * corner + 2]!;
    positions[3 * corner] = triangles[3 * corner]!;
    positions[3 * corner + 1] = z;
    positions[3 * corner + 2] = triangles[3 * corner + 1]!;
    indices[corner] = corner + [0, 1, -1][corner % 3]!;
    lowest = Math.min(lowest, z);
    highest = Math.max(highest, z);
  }
  return { positions, indices, lowest, highest };
}

interface FittedSettings extends NavSettings {
  /** Only slopes, models and terrains have a raster. */
  rasterCellSize: number;
}
/** Cells as large as tiles need them, and the lowest steps that can be climbed then. */
function fitSettings(geometry: NavGeometry): FittedSettings {
  const settings = fitCells(geometry);
  return { ...settings, walkableRadius: Math.min(settings.walkableRadius, widestWalker * settings.cellSize) };
}
function fitCells(geometry: NavGeometry): FittedSettings {
  const { settings, terrains } = geometry;
  const { lowest, highest } = geometry.getExtent();
  const cellDepth = Math.max(1, settings.cellDepth, (highest - lowest) / mostLevels);
  if (terrains.length === 0) {
    const rasterCellSize = clamp(settings.cellSize, leastRasterCell, largestRasterCell);
    return { ...settings, cellSize: levelCellSize, rasterCellSize, cellDepth };
  }
  const step = Math.max(...terrains.map(({ terrain }) => terrain.getStep()));
  const depth = Math.max(cellDepth, step / 8);
  const cellSize = Math.max(1, settings.cellSize, step / 4);
  return {
    ...settings,
    cellSize,
    rasterCellSize: cellSize,
    cellDepth: depth,
    // Characters who couldn't climb a block would be caught by the first slope.
    stairHeightMax: Math.max(settings.stairHeightMax, step + 2 * depth),
  };
}

function makeConfig({ rasterCellSize, cellDepth, ...settings }: FittedSettings, tileSize: number) {
  const recast = recastLibrary.api!;
  const tileLength = Math.round(tileSize / rasterCellSize);
  const cellSize = tileSize / tileLength;
  return recast.buildTiledNavMeshRcConfig({
    recastConfig: {
      ...recast.recastConfigDefaults,
      cs: cellSize,
      ch: cellDepth,
      walkableSlopeAngle: clamp(settings.slopeMaxAngle, 0.1, 89),
      walkableHeight: Math.max(3, Math.ceil(settings.walkableDepth / cellDepth)),
      walkableClimb: Math.max(0, Math.floor(settings.stairHeightMax / cellDepth)),
      walkableRadius: Math.ceil(settings.walkableRadius / cellSize),
      maxEdgeLen: 60,
      maxSimplificationError: 1,
      minRegionArea: 2,
      tileSize: tileLength,
    },
    navMeshBounds: [
      [0, 0, 0],
      [tileSize, 1, tileSize],
    ],
  }).config;
}

/**
 * A navigation mesh that is built tile by tile: all at once where the level is small, and else around the walkers and
 * on their ways first. It follows changes a tile at a time.
 */
export class TiledMesh {
  readonly navMesh: NavMesh;
  readonly query: NavMeshQuery;
  settings: FittedSettings;
  /** The oldest first. Those that have yet to be built are outdated, too. */
  private readonly tiles = new Map<number, Tile>();
  /** Whether `tiles` has all of the level, and nothing else. */
  private isBounded = false;
  private config: ReturnType<typeof makeConfig>;
  private readonly tileLength: number;
  private readonly tileSize: number;
  /** The least radius of any tile. */
  private leastRadius: number;
  /** How far around a tile the geometry shapes it. */
  private border: number;
  private readonly unsubscribes: (() => void)[];
  private outline: number[] | null = null;
  /** A tile of nothing but floor. Open worlds have hundreds. */
  private bareFloor: readonly FloorPiece[] | null = null;

  constructor(private geometry: NavGeometry) {
    const recast = recastLibrary.api!;
    const { terrains } = geometry;
    this.settings = fitSettings(geometry);
    const { cellSize } = this.settings;
    this.tileLength = this.chooseTileLength();
    this.tileSize = this.tileLength * cellSize;
    this.config = makeConfig(this.settings, this.tileSize);
    this.border = this.getBorder();
    this.leastRadius = this.settings.walkableRadius;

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
    this.query = new recast.NavMeshQuery(this.navMesh, { maxNodes: mostNodes });
    this.unsubscribes = terrains.map(({ terrain }) => terrain.onChanged((area) => this.invalidate(area)));
    this.listTiles();
    this.buildFew(this.findMissing());
  }
  dispose(): void {
    for (const unsubscribe of this.unsubscribes) unsubscribe();
    const { Raw } = recastLibrary.api!;
    this.query.destroy();
    for (const made of [this.config, this.query.defaultFilter.raw, this.query.raw]) Raw.destroy(made);
    this.navMesh.destroy();
  }

  /** Takes over a changed level. Returns false, and changes nothing, when that needs another mesh. */
  update(geometry: NavGeometry): boolean {
    const old = this.geometry;
    const settings = fitSettings(geometry);
    const describe = ({ scaleY, ground, terrains }: NavGeometry, fitted: NavSettings) => [
      ...[scaleY, ground?.lowest],
      ...Object.values({ ...fitted, walkableRadius: 0, walkableDepth: 0 }),
      ...terrains.flatMap(({ terrain, isObstacleOnly }) => [terrain, isObstacleOnly]),
    ];
    const [known, needed] = [describe(old, this.settings), describe(geometry, settings)];
    if (known.length !== needed.length || known.some((value, index) => value !== needed[index])) return false;

    this.geometry = geometry;
    this.fit(settings);
    const changed = [...old.pieces.values(), ...geometry.pieces.values()].filter(
      ({ name }) => !(old.pieces.has(name) && geometry.pieces.has(name)),
    );
    const [before, after] = [old, geometry].map(
      ({ pieces }) => new Set([...pieces.values()].map(({ owner }) => owner)),
    ) as [Set<RuntimeObject>, Set<RuntimeObject>];
    const hasMoved = ({ owner }: Area & { owner: RuntimeObject }) => before.has(owner) && after.has(owner);
    const moved = changed.filter(hasMoved);
    const others = changed.filter((piece) => !hasMoved(piece));
    for (const tile of this.tiles.values()) {
      const area = this.getArea(tile.x, tile.y, this.border);
      const isInTile = (piece: Area) => touches(piece, area);
      tile.isUrgent ||= others.some(isInTile);
      tile.isOutdated ||= tile.isUrgent || moved.some(isInTile);
    }
    this.listTiles();
    return true;
  }
  /** For walkers of another size, tiles are built again one by one: all at once would stop the game for a moment. */
  private fit(settings: FittedSettings): void {
    const { walkableRadius, walkableDepth } = this.settings;
    if (settings.walkableRadius === walkableRadius && settings.walkableDepth === walkableDepth) return;
    recastLibrary.api!.Raw.destroy(this.config);
    this.settings = settings;
    this.config = makeConfig(settings, this.tileSize);
    this.border = this.getBorder();
    this.leastRadius = Math.min(this.leastRadius, settings.walkableRadius);
    if (settings.walkableDepth !== walkableDepth)
      for (const tile of this.tiles.values()) tile.isOutdated = true;
  }
  private getBorder(): number {
    return Math.max(this.config.borderSize * this.config.cs, 2 * this.settings.walkableRadius);
  }
  private chooseTileLength(): number {
    const { terrains, pieces } = this.geometry;
    if (terrains.length > 0) return terrainTileLength;
    if (this.settings.walkableRadius < smallRadius) return fineTileLength;
    const { left, top, right, bottom } = this.geometry.getExtent();
    const count = ((right - left) * (bottom - top)) / (fineTileLength * levelCellSize) ** 2;
    const hasRaster = [...pieces.values()].some(({ prism }) => !prism);
    return hasRaster && count < mostTilesAtOnce ? fineTileLength : levelTileLength;
  }
  private listTiles(): void {
    const bounds = this.geometry.getExtent();
    const [left, top] = [this.toTile(bounds.left), this.toTile(bounds.top)];
    const [right, bottom] = [this.toTile(bounds.right), this.toTile(bounds.bottom)];
    this.isBounded =
      this.geometry.terrains.length === 0 && !((right - left + 1) * (bottom - top + 1) > mostTiles);
    if (!this.isBounded) return;
    for (const tile of this.tiles.values())
      if (tile.x < left || tile.x > right || tile.y < top || tile.y > bottom) this.removeTile(tile);
    for (let y = top; y <= bottom; y++)
      for (let x = left; x <= right; x++)
        if (!this.tiles.has(keyOf(x, y))) this.tiles.set(keyOf(x, y), { x, y, ...unbuilt });
  }

  /** The walkable area, nine numbers for each triangle. It is another array after each change. */
  getTriangles(): readonly number[] {
    if (this.outline) return this.outline;
    const [at, indices] = recastLibrary.api!.getNavMeshPositionsAndIndices(this.navMesh);
    this.outline = indices.flatMap((index) => [at[3 * index]!, at[3 * index + 2]!, at[3 * index + 1]!]);
    return this.outline;
  }
  isInWall({ x, y, z }: NavPoint): boolean {
    return this.geometry.isSolidAt(x, y, z);
  }
  /** How much farther from walls than needed the mesh can end. */
  getTolerance({ x, y }: NavPoint): number {
    return this.tiles.get(keyOf(this.toTile(x), this.toTile(y)))?.isRough ? 3 * this.config.cs : 1;
  }
  /** At the exact height of the highest floor that is within a step. */
  putOnFloor(x: number, y: number, z: number): NavPoint {
    const { cellDepth, stairHeightMax } = this.settings;
    const floors = this.tiles.get(keyOf(this.toTile(x), this.toTile(y)))?.floors;
    return { x, y, z: floors?.find(x, y, z, 2 * cellDepth + stairHeightMax) ?? z };
  }

  // --- Building

  /** Also if it is right, but for walkers of another size. */
  private readonly isPending = (tile: Tile): boolean =>
    tile.isOutdated || tile.radius !== this.settings.walkableRadius;
  private getPending(): Tile[] {
    return [...this.tiles.values()].filter(this.isPending);
  }
  /** Whether ways through the level are still to be found. */
  isGrowing(): boolean {
    return this.isBounded && this.getPending().length > 0;
  }
  /**
   * What has to be built before ways are searched. While much of the level moves, that is left to `follow`: the game
   * would stop for a moment each time that somebody is sent somewhere.
   */
  private findMissing(): Set<Tile> {
    const outdated = [...this.tiles.values()].filter(({ isOutdated }) => isOutdated);
    const urgent = outdated.filter(({ isUrgent }) => isUrgent);
    return new Set(outdated.length - urgent.length > mostMovedAtOnce ? urgent : outdated);
  }
  /** Builds all that is missing, if that is little. Returns whether it was. */
  private buildFew(missing: ReadonlySet<Tile>): boolean {
    if (!this.isBounded || missing.size > mostTilesAtOnce) return false;
    for (const { x, y } of missing) this.buildTile(x, y);
    return true;
  }

  /** Builds what is missing between two points. */
  cover(from: NavPoint, to: NavPoint, withDetours: boolean): void {
    const missing = withDetours && this.findMissing();
    if (missing && this.buildFew(missing)) return;
    const aside = withDetours ? Math.ceil(margin / this.tileLength) * this.tileSize : 0;
    const isWhole = withDetours && this.geometry.terrains.length === 0;
    for (const [x, y] of this.getTilesAlong(from, to, aside, isWhole ? longestWholeWay : longestWay)) {
      const tile = this.tiles.get(keyOf(x, y));
      // Where all ways count, only `widen` knows which of them have to fit the walker.
      const isKnown = tile ? !(missing ? missing.has(tile) : this.isPending(tile)) : this.isBounded;
      if (!isKnown) this.buildTile(x, y);
    }
  }
  /** Builds what is too narrow on a path for a walker of that size. Returns whether there was anything. */
  widen(path: readonly NavPoint[], walkerRadius: number): boolean {
    const { cellSize, walkableRadius } = this.settings;
    const radius = Math.min(walkableRadius, walkerRadius);
    if (radius <= this.leastRadius) return false;
    let isChanged = false;
    // It can lead along the edge of two tiles.
    for (const [index, point] of path.entries())
      for (const [x, y] of this.getTilesAlong(path[index - 1] ?? point, point, cellSize)) {
        if ((this.tiles.get(keyOf(x, y))?.radius ?? radius) >= radius) continue;
        this.buildTile(x, y);
        isChanged = true;
      }
    return isChanged;
  }
  /**
   * Some of them several times.
   *
   * @param aside how far to the side, in the mesh's space
   * @param longest in cells
   */
  private *getTilesAlong(
    from: NavPoint,
    to: NavPoint,
    aside: number,
    longest = Infinity,
  ): Iterable<[x: number, y: number]> {
    const steps = (2 * getFlatDistance(from, to)) / this.tileSize;
    if (!Number.isFinite(steps)) return;
    for (let step = 0; step <= Math.min(Math.ceil(steps), (2 * longest) / this.tileLength); step++) {
      const share = step < steps ? step / steps : 1;
      const x = from.x + (to.x - from.x) * share;
      const y = from.y + (to.y - from.y) * share;
      for (let row = this.toTile(y - aside); row <= this.toTile(y + aside); row++)
        for (let column = this.toTile(x - aside); column <= this.toTile(x + aside); column++)
          yield [column, row];
    }
  }

  /**
   * Does a frame's share of the work: builds the missing or outdated tile that is nearest to a walker. What is far from
   * all of them is only built when one finds no way. Returns whether there was one.
   */
  follow(positions: readonly NavPoint[], isSearching: boolean): boolean {
    const pending = this.getPending();
    if (this.isBounded && pending.length === 0) {
      this.leastRadius = this.settings.walkableRadius;
      return false;
    }
    const centers = new Map<number, [number, number]>();
    for (const { x, y } of positions)
      if (Number.isFinite(x + y))
        centers.set(keyOf(this.toTile(x), this.toTile(y)), [this.toTile(x), this.toTile(y)]);
    for (let ring = 0; ring <= Math.ceil(margin / this.tileLength); ring++)
      for (const [centerX, centerY] of centers.values())
        for (let y = centerY - ring; y <= centerY + ring; y++) {
          const stride = Math.abs(y - centerY) === ring ? 1 : 2 * ring;
          for (let x = centerX - ring; x <= centerX + ring; x += stride) {
            const tile = this.tiles.get(keyOf(x, y));
            if (tile ? !this.isPending(tile) : this.isBounded) continue;
            this.buildTile(x, y);
            return true;
          }
        }
    const next = pending.find(({ isNew }) => isSearching || !isNew);
    if (next) this.buildTile(next.x, next.y);
    return !!next;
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
  /** A terrain has changed, in an area of the scene. */
  private invalidate(changed: Area | null): void {
    const { scaleY } = this.geometry;
    const area = changed && { ...changed, top: changed.top / scaleY, bottom: changed.bottom / scaleY };
    for (const tile of this.tiles.values())
      if (!area || touches(area, this.getArea(tile.x, tile.y, this.border)))
        tile.isOutdated = tile.isUrgent = true;
  }

  private removeTile({ x, y }: Pick<Tile, 'x' | 'y'>): void {
    this.outline = null;
    this.tiles.delete(keyOf(x, y));
    const reference = this.navMesh.getTileRefAt(x, y, 0);
    if (reference) this.navMesh.removeTile(reference);
  }
  private buildTile(x: number, y: number): void {
    this.removeTile({ x, y });
    if (this.tiles.size >= mostTiles) this.removeTile(this.tiles.values().next().value!);
    const tile: Tile = {
      ...{ x, y, isOutdated: false, isNew: false, isUrgent: false, isRough: false },
      radius: this.settings.walkableRadius,
      floors: null,
    };
    this.tiles.set(keyOf(x, y), tile);
    if (Math.max(Math.abs(x), Math.abs(y)) * this.tileLength > farthestTile) return;
    const prisms = this.geometry.getPrismsIn(this.getArea(x, y, this.border));
    if (!prisms || !this.buildExactTile(tile, prisms)) this.buildRoughTile(tile);
  }
  private addTile(data: ReturnType<typeof toMeshData>): boolean {
    if (!data) return false;
    const recast = recastLibrary.api!;
    const { status } = this.navMesh.addTile(data, recast.Detour.DT_TILE_FREE_DATA, 0);
    const isAdded = !recast.statusFailed(status);
    if (!isAdded) data.destroy();
    return isAdded;
  }
  /** What there is in a tile, if it is a floor and nothing else. */
  private getBareFloor({ x, y }: Tile, [floor, ...others]: readonly Prism[]): Prism | null {
    if (!floor?.isFloor || others.length > 0) return null;
    const { left, top, right, bottom } = this.getArea(x, y, this.border);
    const isInFloor = (cornerX: number) =>
      isInside(floor.outline, cornerX, top) && isInside(floor.outline, cornerX, bottom);
    return isInFloor(left) && isInFloor(right) ? floor : null;
  }
  /** Returns false where there is too much for that. */
  private buildExactTile(tile: Tile, prisms: readonly Prism[]): boolean {
    if (prisms.length === 0) return true;
    if (prisms.filter(({ outline }) => !isUpright(outline)).length > mostSlanted) return false;
    const { x, y } = tile;
    const { walkableRadius, walkableDepth, stairHeightMax } = this.settings;
    const { left, top, right, bottom } = this.getArea(x, y, 0);
    const unit = this.tileSize / unitsPerTile;
    const plan = () =>
      planFloors(
        { left: 0, top: 0, right: unitsPerTile, bottom: unitsPerTile },
        prisms.map((prism) => ({
          ...prism,
          outline: prism.outline.map(
            (corner) =>
              [Math.round((corner[0] - left) / unit), Math.round((corner[1] - top) / unit)] as const,
          ),
        })),
        {
          radius: Math.max(0, walkableRadius - tolerance) / unit,
          height: walkableDepth,
          climb: stairHeightMax,
        },
      );
    const floor = this.getBareFloor(tile, prisms);
    if (floor) this.bareFloor ??= plan();
    const pieces = floor ? this.bareFloor!.map((piece) => ({ ...piece, z: floor.top })) : plan();
    if (pieces.length === 0) return true;
    if (pieces.length > mostPolygons) return false;
    const heights = pieces.map(({ z }) => z);
    const data = toMeshData(pieces, {
      ...{ x, y, unit },
      min: [left, Math.min(...heights), top],
      max: [right, Math.max(...heights), bottom],
      radius: walkableRadius,
      height: walkableDepth,
      climb: stairHeightMax,
    });
    if (!this.addTile(data)) return false;
    if (new Set(heights).size === 1) return true;
    const triangles = prisms
      .filter(({ top: z }) => heights.includes(z))
      .flatMap(({ outline, top: z }) =>
        outline.slice(2).flatMap((corner, index) => {
          const [first, second] = [outline[0]!, outline[index + 1]!];
          return [...first, z, ...second, z, ...corner, z];
        }),
      );
    tile.floors = new FloorHeights(triangles, this.getArea(x, y, 0));
    return true;
  }
  /** Slopes and models. Ways have to be some cells wider than the walkers. */
  private buildRoughTile(tile: Tile): void {
    const { x, y } = tile;
    tile.isRough = true;
    const triangles = this.geometry.getTrianglesIn(this.getArea(x, y, this.border));
    if (triangles.length === 0) return;

    const recast = recastLibrary.api!;
    const { positions, indices, lowest, highest } = toRecastTriangles(triangles);
    const area = this.getArea(x, y, 0);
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
      bmin: [area.left, lowest - cellDepth, area.top],
      bmax: [area.right, highest + cellDepth, area.bottom],
    });
    for (const made of [corners, faces, index]) made.destroy();
    if (built.success && built.data && this.addTile(built.data))
      tile.floors = new FloorHeights(triangles, area);
  }
}
