/** What a stroke does to the grid of a painted tile map, and to its instance. */
import type { InitialInstance } from '@core/library';
import { addPoints, type Point, rotatePoint, subtractPoints } from '@editor/geometry/Point';
import { Rectangle } from '@editor/geometry/Rectangle';
import type { TileMapTilePatch } from '@editor/project/tileMap/getTileMapTilePatches';
import type { Cell, PaintingTileMapTileSelection } from '@editor/project/tileMap/TileMapTileSelection';
import { getTileIdFromCoordinates } from '@editor/project/tileMap/tileSet';
import { roundToDecimals } from '@foundation/numbers';
import type { ScenePoint } from '../../../geometry/ViewPosition';

/** What painting needs of the `EditableTileMap` that the renderer of the tile map extension owns. */
export interface PaintableTileMap {
  getWidth(): number;
  getHeight(): number;
  getDimensionX(): number;
  getDimensionY(): number;
  /** The id of an empty cell is -1. */
  getTileLayer(id: number): { getTileId(x: number, y: number): number } | null;
  getTileDefinition(id: number): unknown;
  setTile(x: number, y: number, layerId: number, tileId: number): void;
  removeTile(x: number, y: number, layerId: number): void;
  flipTileOnX(x: number, y: number, layerId: number, isFlipped: boolean): void;
  flipTileOnY(x: number, y: number, layerId: number, isFlipped: boolean): void;
  increaseDimensions(right: number, left: number, bottom: number, top: number): void;
  trimEmptyColumnsAndRowToFitLayer(
    layerId: number,
  ): { shiftedColumns: number; shiftedRows: number } | undefined;
  isEmpty(): boolean;
  toJSObject(): unknown;
}

/** Where the pixels of a tile map lie in the scene: scaled, turned around their middle, then moved. */
export class TileMapPlacement {
  readonly scale: Point;
  readonly angle: number;
  readonly #position: ScenePoint;
  readonly #center: Point;

  constructor(instance: InitialInstance, map: PaintableTileMap) {
    const getScale = (custom: number, own: number) => (instance.customSize && Math.abs(custom / own)) || 1;
    this.scale = {
      x: getScale(instance.width, map.getWidth() || 1),
      y: getScale(instance.height, map.getHeight() || 1),
    };
    this.angle = instance.angle;
    this.#position = { x: instance.x, y: instance.y };
    this.#center = this.#getCenter(map);
  }

  #getCenter(map: PaintableTileMap): Point {
    return { x: (map.getWidth() * this.scale.x) / 2, y: (map.getHeight() * this.scale.y) / 2 };
  }

  toScene({ x, y }: Point): ScenePoint {
    const scaled = { x: x * this.scale.x, y: y * this.scale.y };
    return addPoints(this.#position, rotatePoint(scaled, this.#center, this.angle));
  }

  toTileMap(point: ScenePoint): Point {
    const { x, y } = rotatePoint(subtractPoints(point, this.#position), this.#center, -this.angle);
    return { x: x / this.scale.x, y: y / this.scale.y };
  }

  /** After the map was resized to begin at this pixel of the former one: keeps its tiles where they are in the scene. */
  follow(instance: InitialInstance, map: PaintableTileMap, newOrigin: Point): void {
    const center = this.#getCenter(map);
    // A turned map also moves because its middle has moved.
    const { x, y } = subtractPoints(this.toScene(newOrigin), rotatePoint({ x: 0, y: 0 }, center, this.angle));
    instance.setX(roundToDecimals(x, 2));
    instance.setY(roundToDecimals(y, 2));
    if (!instance.customSize) return;
    instance.setCustomWidth(2 * center.x);
    instance.setCustomHeight(2 * center.y);
  }
}

export type Brush = (PaintingTileMapTileSelection | { kind: 'erase' }) & { columnCount: number };

/**
 * Returns the cell of the former grid at which the new one begins: the grid grows with the tiles, and is trimmed. Throws
 * before anything has changed when that would be too large.
 */
export function paintTileMap(
  map: PaintableTileMap,
  patches: readonly TileMapTilePatch[],
  brush: Brush,
): Cell {
  if (brush.kind === 'erase') {
    const grid = new Rectangle(0, 0, map.getDimensionX() - 1, map.getDimensionY() - 1);
    for (const patch of patches) forEachCell(getCells(patch), grid, (x, y) => map.removeTile(x, y, 0));
    return trim(map);
  }

  if (patches.some(({ tileCoordinates }) => !tileCoordinates)) throw new Error('There are too many cells.');
  const fills = patches.flatMap((patch) => {
    const tile = patch.tileCoordinates;
    const id = tile && getTileIdFromCoordinates({ ...tile, columnCount: brush.columnCount });
    return id !== undefined && map.getTileDefinition(id) ? [{ cells: getCells(patch), id }] : [];
  });
  const setTile = (x: number, y: number, id: number) => {
    map.setTile(x, y, 0, id);
    map.flipTileOnX(x, y, 0, brush.flipHorizontally);
    map.flipTileOnY(x, y, 0, brush.flipVertically);
  };
  const [first] = fills;
  if (!first) return { x: 0, y: 0 };
  if (brush.kind === 'floodfill') {
    for (const { x, y } of findRegion(map, { x: first.cells.left, y: first.cells.top }))
      setTile(x, y, first.id);
    return { x: 0, y: 0 };
  }

  const wasEmpty = map.isEmpty();
  const [lastX, lastY] = [map.getDimensionX() - 1, map.getDimensionY() - 1];
  const grid = fills.reduce((union, { cells }) => union.union(cells), new Rectangle(0, 0, lastX, lastY));
  map.increaseDimensions(grid.right - lastX, -grid.left, grid.bottom - lastY, -grid.top);
  for (const { cells, id } of fills)
    forEachCell(cells, grid, (x, y) => setTile(x - grid.left, y - grid.top, id));
  return addPoints({ x: grid.left, y: grid.top }, wasEmpty ? trim(map) : { x: 0, y: 0 });
}

/** Both corners included. */
const getCells = (patch: TileMapTilePatch) => Rectangle.between(patch.topLeftCorner, patch.bottomRightCorner);

function forEachCell(cells: Rectangle, limits: Rectangle, visit: (x: number, y: number) => void): void {
  for (let x = Math.max(cells.left, limits.left); x <= Math.min(cells.right, limits.right); x++)
    for (let y = Math.max(cells.top, limits.top); y <= Math.min(cells.bottom, limits.bottom); y++)
      visit(x, y);
}

function trim(map: PaintableTileMap): Cell {
  const trimmed = map.trimEmptyColumnsAndRowToFitLayer(0);
  return { x: trimmed?.shiftedColumns ?? 0, y: trimmed?.shiftedRows ?? 0 };
}

/** The cells of the grid that hold the same tile as the first one, and are connected to it. */
function findRegion(map: PaintableTileMap, start: Cell): Cell[] {
  const layer = map.getTileLayer(0);
  const grid = new Rectangle(0, 0, map.getDimensionX(), map.getDimensionY());
  if (!layer || !grid.containsPoint(start)) return [];
  const wanted = layer.getTileId(start.x, start.y);
  const isVisited = new Uint8Array(grid.width() * grid.height());
  const region: Cell[] = [];
  const visit = (x: number, y: number) => {
    const index = y * grid.width() + x;
    if (!grid.containsPoint({ x, y }) || isVisited[index] || layer.getTileId(x, y) !== wanted) return;
    isVisited[index] = 1;
    region.push({ x, y });
  };
  visit(start.x, start.y);
  // The list is also the queue.
  for (const { x, y } of region) {
    visit(x - 1, y);
    visit(x + 1, y);
    visit(x, y - 1);
    visit(x, y + 1);
  }
  return region;
}
