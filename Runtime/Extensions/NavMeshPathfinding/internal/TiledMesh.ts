import type { NavMesh, NavMeshQuery } from '@recast-navigation/core';
import { getFlatDistance } from '../../internal/getFlatDistance';
import type { Area } from '../../internal/Terrain';
import { recastLibrary } from '../recast-navigation';
import { buildExactTile, buildRasterTile, mostPolygons } from './buildTile';
import type { FloorHeights } from './FloorHeights';
import { type FittedSettings, fitSettings, makeRasterConfig, type RasterConfig } from './fitSettings';
import type { NavGeometry, NavSettings } from './NavGeometry';
import type { NavPoint } from './NavWalker';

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
/** How many polygons the search for a way can visit. */
const mostNodes = 2 ** 14;
/** In cells. Recast has 32 bits for a position: farther away, it would write outside of its memory. */
const farthestTile = 2 ** 20;

const keyOf = (x: number, y: number) => x * 2 ** 24 + y;

const touches = (one: Area, other: Area): boolean =>
  one.left < other.right && one.right > other.left && one.top < other.bottom && one.bottom > other.top;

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
  private config: RasterConfig;
  private readonly tileLength: number;
  private readonly tileSize: number;
  /** The least radius of any tile. */
  private leastRadius: number;
  /** How far around a tile the geometry shapes it. */
  private border: number;
  private readonly unsubscribes: (() => void)[];
  private outline: number[] | null = null;

  constructor(private geometry: NavGeometry) {
    const recast = recastLibrary.api!;
    const { terrains } = geometry;
    this.settings = fitSettings(geometry);
    const { cellSize } = this.settings;
    this.tileLength = this.chooseTileLength();
    this.tileSize = this.tileLength * cellSize;
    this.config = makeRasterConfig(this.settings, this.tileSize);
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
    );
    for (const tile of this.tiles.values()) {
      const area = this.getArea(tile.x, tile.y, this.border);
      const inTile = changed.filter((piece) => touches(piece, area));
      tile.isOutdated ||= inTile.length > 0;
      tile.isUrgent ||= inTile.some(({ owner }) => !(before!.has(owner) && after!.has(owner)));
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
    this.config = makeRasterConfig(settings, this.tileSize);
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
    const count = ((right - left) * (bottom - top)) / (fineTileLength * this.settings.cellSize) ** 2;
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

  /** Whether a tile is to be built again, if only for walkers of another size. */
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
    const place = { x, y, area: this.getArea(x, y, 0) };
    const around = this.getArea(x, y, this.border);
    const prisms = this.geometry.getPrismsIn(around);
    const exact = prisms && buildExactTile(place, prisms, this.settings);
    tile.isRough = !exact;
    const { data, floors } =
      exact ?? buildRasterTile(place, this.geometry.getTrianglesIn(around), this.config);
    if (!data) return;
    const { Detour, statusFailed } = recastLibrary.api!;
    if (statusFailed(this.navMesh.addTile(data, Detour.DT_TILE_FREE_DATA, 0).status)) data.destroy();
    else tile.floors = floors;
  }
}
