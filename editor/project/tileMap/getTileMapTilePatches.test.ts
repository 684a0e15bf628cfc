/*
 * Feeds pointer paths to getTileMapTilePatches and compares the patches, shortened to strings,
 * with expected lists. Helpers build the input: a block of atlas tiles, points in the middle of
 * grid cells, and a transformation that changes nothing. Order counts wherever a list isn't sorted
 * first. A separate table at the end covers valid and invalid tile set sizes.
 */
import { describe, expect, it } from 'vitest';
import { getTileMapTilePatches, type TileMapTilePatch } from './getTileMapTilePatches';
import type { TileMapTileSelection } from './TileMapTileSelection';
import { isTileSetBadlyConfigured } from './tileSet';

type Kind = 'rectangle' | 'freehand' | 'floodfill';

/**
 * The block starts at atlas tile 10,20, so an expected 12,20 is its third column, first row.
 */
const block = (
  kind: Kind,
  width: number,
  height: number,
  flipHorizontally = false,
): TileMapTileSelection => ({
  kind,
  coordinates: [
    { x: 10, y: 20 },
    { x: 10 + width - 1, y: 20 + height - 1 },
  ],
  flipHorizontally,
  flipVertically: false,
});

/** Tiles are 8 pixels wide here, and the tile map lies where the scene starts. */
const paint = (
  tileMapTileSelection: TileMapTileSelection,
  coordinates: { x: number; y: number }[],
  tileSize = 8,
) =>
  getTileMapTilePatches({
    tileMapTileSelection,
    coordinates,
    tileSize,
    sceneToTileMapTransformation: {
      // The result goes into the array passed in, which is where the caller reads it.
      transform([x, y], destination) {
        [destination[0], destination[1]] = [x!, y!];
      },
    },
  });

/**
 * Half a tile inside the cell, so that rounding down finds it again: column -1 gives -4, and -4 /
 * 8 rounds down to -1.
 */
const center = (column: number, row: number) => ({ x: column * 8 + 4, y: row * 8 + 4 });

/** "0,0-2,0:11,20": the cells of a patch and its tile. */
const short = ({
  topLeftCorner: a,
  bottomRightCorner: b,
  tileCoordinates: tile,
  erase,
}: TileMapTilePatch) => {
  const cells = a.x === b.x && a.y === b.y ? `${a.x},${a.y}` : `${a.x},${a.y}-${b.x},${b.y}`;
  return `${cells}:${erase ? 'erase' : tile ? `${tile.x},${tile.y}` : 'none'}`;
};

describe('What the pointer changes on a tile map', () => {
  // In the thin rectangle, cell 0,2 is at the left, right and bottom edge at once. The bottom
  // right corner is tested before the axes are looked at singly, so it gets 12,20 and not 10,20.
  it.each<[string, TileMapTileSelection, [number, number][], string[]]>([
    ['nothing', block('rectangle', 1, 1), [], []],
    [
      'a click stamps the whole block, column by column',
      block('rectangle', 2, 3),
      [[1, 1]],
      ['1,1:10,20', '1,2:10,21', '1,3:10,22', '2,1:11,20', '2,2:11,21', '2,3:11,22'],
    ],
    [
      'a mirrored block begins with its last tile',
      block('freehand', 3, 1, true),
      [[0, 0]],
      ['0,0:12,20', '1,0:11,20', '2,0:10,20'],
    ],
    ['a click on cells left of the tile map', block('rectangle', 1, 1), [[-1, 0]], ['-1,0:10,20']],
    [
      'a rectangle of one tile',
      block('rectangle', 1, 1),
      [
        [4, 3],
        [1, 1],
      ],
      ['1,1-4,3:10,20'],
    ],
    [
      'a thin rectangle with a wide block',
      block('rectangle', 3, 1),
      [
        [0, 0],
        [0, 2],
      ],
      ['0,0:10,20', '0,1:10,20', '0,2:12,20'],
    ],
    [
      'a fill starts from the last point',
      block('floodfill', 2, 2),
      [
        [0, 0],
        [1, 1],
        [2, 2],
      ],
      ['2,2:10,20'],
    ],
    ['an eraser clicks', { kind: 'erase' }, [[2, 2]], ['2,2:erase']],
    [
      'an eraser draws a rectangle',
      { kind: 'erase' },
      [
        [0, 0],
        [2, 2],
      ],
      ['0,0-2,2:erase'],
    ],
    ['a picker takes a cell', { kind: 'picker' }, [[2, 2]], ['2,2:none']],
    [
      'a picker takes no rectangle',
      { kind: 'picker' },
      [
        [0, 0],
        [2, 2],
      ],
      [],
    ],
  ])('%s', (_, selection, cells, patches) => {
    expect(
      paint(
        selection,
        cells.map(([x, y]) => center(x, y)),
      ).map(short),
    ).toEqual(patches);
  });

  it('fills a rectangle with the corners, edges and inside of a block', () => {
    const patches = paint(block('rectangle', 3, 3), [center(0, 0), center(4, 4)]).map(short);
    expect(patches.sort()).toEqual([
      '0,0:10,20',
      '0,1-0,3:10,21',
      '0,4:10,22',
      '1,0-3,0:11,20',
      '1,1-3,3:11,21',
      '1,4-3,4:11,22',
      '4,0:12,20',
      '4,1-4,3:12,21',
      '4,4:12,22',
    ]);
    // Three runs along each axis make 9 patches, however large the rectangle is.
    expect(paint(block('rectangle', 3, 3), [center(0, 0), center(5000, 5000)])).toHaveLength(9);
    const large = paint(block('rectangle', 4, 4), [center(0, 0), center(9, 9)]).map(short);
    expect(large).toHaveLength(100);
    // Columns have ten patches each, so these are rows 0 to 4 of column 1. Inside rows alternate
    // between two tiles: row 3 gives 1 + (3 - 1) % 2 = 1, as row 1 does.
    expect(large.slice(10, 15)).toEqual(['1,0:11,20', '1,1:11,21', '1,2:11,22', '1,3:11,21', '1,4:11,22']);
  });

  // NaN isn't greater than 0 either, so one comparison covers all three sizes.
  it.each([0, -8, Number.NaN])('is nothing while tiles have a size of %s', (tileSize) => {
    expect(paint(block('rectangle', 2, 2), [center(0, 0), center(1, 1)], tileSize)).toEqual([]);
  });

  it('continues a freehand stroke, and puts what is painted again last', () => {
    const stroke = [center(0, 0), center(1, 0)];
    const brush = block('freehand', 1, 1);
    expect(paint(brush, stroke).map(short)).toEqual(['0,0:10,20', '1,0:10,20']);
    // It must be the same array, as progress is remembered by its identity. Only the new point is
    // processed, and cell 0,0 moves to the end.
    stroke.push(center(0, 0));
    expect(paint(brush, stroke).map(short)).toEqual(['1,0:10,20', '0,0:10,20']);
    // Three points were processed and two are left, so the stroke is computed again from its
    // start.
    stroke.length = 2;
    expect(paint(brush, stroke).map(short)).toEqual(['0,0:10,20', '1,0:10,20']);
  });
});

it.each([
  [3, 4, false],
  [3, 2.5, true],
  [0, 4, true],
  [3, Number.NaN, true],
])('tells whether %s rows and %s columns make a tile set', (rowCount, columnCount, isBad) => {
  expect(isTileSetBadlyConfigured({ rowCount, columnCount })).toBe(isBad);
});
