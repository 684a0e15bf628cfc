import type { Point } from '@editor/geometry/Point';
import { TileBlock } from './TileBlock';
import {
  type Cell,
  getPaintingTileMapTileSelection,
  type TileMapTileSelection,
} from './TileMapTileSelection';

/** What happens to a rectangle of the grid's cells, corners included. */
export interface TileMapTilePatch {
  topLeftCorner: Cell;
  bottomRightCorner: Cell;
  /** The atlas tile that the cells get. Without one, and unless it erases, there are too many cells to paint. */
  tileCoordinates?: Cell;
  erase?: boolean;
}

interface Painting {
  tileMapTileSelection: TileMapTileSelection;
  /**
   * The path of the pointer in the scene: one point for a click, the first and the last for a rectangle. A freehand
   * stroke passes the same list again and again, with new points at its end.
   */
  coordinates: Point[];
  tileSize: number;
  sceneToTileMapTransformation: { transform(source: number[], destination: number[]): void };
}

const onCell = (cell: Cell, patch: Omit<TileMapTilePatch, 'topLeftCorner' | 'bottomRightCorner'>) => ({
  ...patch,
  topLeftCorner: cell,
  bottomRightCorner: cell,
});

/** Turns what the pointer did on a tile map into changes of its cells. */
export function getTileMapTilePatches(painting: Painting): TileMapTilePatch[] {
  const { tileMapTileSelection: selection, coordinates: points } = painting;
  const paintingSelection = getPaintingTileMapTileSelection(selection);
  const block = paintingSelection && new TileBlock(paintingSelection);
  const first = points[0];
  const last = points.at(-1);
  // A tile size of 0 would give infinitely many tiles.
  if (!first || !last || !(painting.tileSize > 0)) return [];

  if (points.length === 1) {
    const cell = cellOf(first, painting);
    if (block && selection.kind !== 'floodfill' && !block.isSingleTile) return stamp(block, cell);
    return [
      onCell(cell, {
        erase: selection.kind === 'erase',
        ...(block && { tileCoordinates: block.tileAt(0, 0) }),
      }),
    ];
  }
  if (block && selection.kind === 'freehand') return continueStroke(block, painting);
  // The scene editor spreads the tile from there.
  if (block && selection.kind === 'floodfill')
    return [onCell(cellOf(last, painting), { erase: false, tileCoordinates: block.tileAt(0, 0) })];
  if (points.length > 2) return [];

  const corners = rectangleBetween(cellOf(first, painting), cellOf(last, painting));
  if (selection.kind === 'erase') return [{ ...corners, erase: true }];
  return block ? fillRectangle(block, corners) : [];
}

function cellOf({ x, y }: Point, { tileSize, sceneToTileMapTransformation }: Painting): Cell {
  const onTileMap = [0, 0];
  sceneToTileMapTransformation.transform([x, y], onTileMap);
  return { x: Math.floor(onTileMap[0]! / tileSize), y: Math.floor(onTileMap[1]! / tileSize) };
}

const rectangleBetween = (a: Cell, b: Cell) => ({
  topLeftCorner: { x: Math.min(a.x, b.x), y: Math.min(a.y, b.y) },
  bottomRightCorner: { x: Math.max(a.x, b.x), y: Math.max(a.y, b.y) },
});

/** The whole block, with its top left tile on the cell. */
function stamp(block: TileBlock, { x, y }: Cell): TileMapTilePatch[] {
  const patches: TileMapTilePatch[] = [];
  for (let column = 0; column < block.width; column++)
    for (let row = 0; row < block.height; row++)
      patches.push(
        onCell({ x: x + column, y: y + row }, { erase: false, tileCoordinates: block.tileAt(column, row) }),
      );
  return patches;
}

/** A cache of the freehand stroke so far, by cell: a stroke grows with each pointer move. */
const strokes = new WeakMap<Point[], { processedCount: number; patches: Map<string, TileMapTilePatch> }>();

function continueStroke(block: TileBlock, painting: Painting): TileMapTilePatch[] {
  const points = painting.coordinates;
  const known = strokes.get(points);
  const canResume = known && known.processedCount <= points.length;
  const patches = new Map(canResume ? known.patches : []);
  for (const point of points.slice(canResume ? known.processedCount : 0))
    for (const patch of stamp(block, cellOf(point, painting))) {
      const key = `${patch.topLeftCorner.x},${patch.topLeftCorner.y}`;
      // What is painted again comes last.
      patches.delete(key);
      patches.set(key, patch);
    }
  strokes.set(points, { processedCount: points.length, patches });
  return [...patches.values()];
}

/** A zoomed out scene has room for millions of cells. */
const mostPatches = 500_000;

type CellRange = Pick<TileMapTilePatch, 'topLeftCorner' | 'bottomRightCorner'>;

function fillRectangle(block: TileBlock, rectangle: CellRange): TileMapTilePatch[] {
  if (block.isSingleTile) return [{ ...rectangle, tileCoordinates: block.tileAt(0, 0) }];
  const { topLeftCorner: min, bottomRightCorner: max } = rectangle;
  if (countRuns(min.x, max.x, block.width) * countRuns(min.y, max.y, block.height) > mostPatches)
    return [rectangle];
  const rows = splitIntoRuns(min.y, max.y, block.height);
  return splitIntoRuns(min.x, max.x, block.width).flatMap(([left, right]) =>
    rows.map(([top, bottom]) => ({
      topLeftCorner: { x: left, y: top },
      bottomRightCorner: { x: right, y: bottom },
      tileCoordinates: block.tileInRectangle({
        left: left - min.x,
        top: top - min.y,
        right: max.x - right,
        bottom: max.y - bottom,
      }),
    })),
  );
}

/** Only a block longer than three tiles has different tiles between its ends. */
const countRuns = (first: number, last: number, blockLength: number): number =>
  blockLength > 3 ? last - first + 1 : Math.min(3, last - first + 1);

/** The ranges along one axis that get the same tile. The preview asks for them at every frame of a drag. */
function splitIntoRuns(first: number, last: number, blockLength: number): [from: number, to: number][] {
  const count = last - first + 1;
  if (countRuns(first, last, blockLength) === count)
    return Array.from({ length: count }, (_, index) => [first + index, first + index]);
  return [
    [first, first],
    [first + 1, last - 1],
    [last, last],
  ];
}
