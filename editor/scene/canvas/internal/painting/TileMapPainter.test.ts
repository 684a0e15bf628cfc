/*
 * Checks what strokes on a selected tile map leave behind in the instance: its rows of tile ids,
 * its position and its size. The map lives as JSON in a string property, and `setUp` writes it
 * from short texts, one character per cell. `stroke` then chooses a tool and plays a whole gesture
 * through the painter, and `readRows` parses the property again, so that a test sees only what was
 * saved. Tiles are 10 pixels wide, so cell 3 begins at pixel 30.
 */
import type { JsonRecord } from '@core/serialization/json';
import type { TileMapTileSelection } from '@editor/project/tileMap/TileMapTileSelection';
import type { InstanceRenderer } from '@editor/rendering/InstanceRenderer';
import * as messageBoxes from '@foundation/messageBoxes';
import { readPaintedTileMap } from '@runtime/Extensions/TileMap/internal/readPaintedTileMap';
import { expect, test, vi } from 'vitest';
import { setSelectedInstances } from '../../../operations/selection';
import { makeTestEditor } from '../../../testing/makeTestEditor';
import { TileMapPlacement } from './paintTileMap';
import { TileMapPainter } from './TileMapPainter';

/**
 * `vi.mock` is moved above the imports, and `vi.hoisted` creates this object early enough for its
 * factory to use.
 */
const tileSet = vi.hoisted(() => ({
  atlasImage: 'atlas',
  rowCount: 3,
  columnCount: 3,
  tileSize: 10,
  tilesWithHitBox: '',
}));
vi.mock('@editor/project/tileMap/tileSet', async (original) => ({
  ...(await original()),
  // Only the lookup is replaced. The conversions between tile ids and coordinates stay the real
  // ones.
  getTileSet: () => tileSet,
}));

/**
 * A brush of one tile has that tile as both corners. In the top row of the atlas the id equals
 * `x`, which is why `brush('freehand', 2)` leaves a 2 in the rows.
 */
const brush = (kind: 'rectangle' | 'freehand' | 'floodfill', x: number): TileMapTileSelection => {
  const tile = { x, y: 0 };
  return { kind, coordinates: [tile, tile], flipHorizontally: false, flipVertically: false };
};

/** Rows are texts of tile ids, with dots for empty cells. */
function setUp(rows: string[], record: JsonRecord = {}) {
  const tiles = rows.map((row) => [...row].map((cell) => (cell === '.' ? -1 : Number(cell))));
  const value = JSON.stringify({ dimX: rows[0]!.length, dimY: rows.length, layers: [{ tiles }] });
  const { editor, layout, instances } = makeTestEditor([
    { ...record, stringProperties: [{ name: 'tilemap', value }] },
  ]);
  const [instance] = instances;
  // The painter turns down objects of other types.
  layout.getObjects().getObject('Crate').getType = () => 'TileMap::SimpleTileMap';
  setSelectedInstances(editor, instances);
  // Each call parses the saved property anew, so neither the painter nor an assertion can see
  // changes that were made to a map but not saved.
  const getEditableTileMap = () => readPaintedTileMap(instance.getRawStringProperty('tilemap'), tileSet);
  const painter = new TileMapPainter(editor, () => ({ getEditableTileMap }) as unknown as InstanceRenderer);
  const getPlacement = () => new TileMapPlacement(instance, getEditableTileMap());

  function stroke(tileMapTileSelection: TileMapTileSelection, ...cells: number[][]) {
    editor.store.update({ tileMapTileSelection });
    // The painter doesn't listen to the store by itself.
    painter.followTool();
    const pointers = cells.map(([x = 0, y = 0]) => {
      // Aims at the middle of the cell: cell 3 becomes pixel 35. Going through the placement keeps
      // this right for turned and stretched maps.
      const inScene = getPlacement().toScene({ x: x * 10 + 5, y: y * 10 + 5 });
      return { inScene, onCanvas: { x, y }, shiftKey: false, altKey: false, commandKey: false };
    });
    const gesture = painter.start(pointers[0]!)!;
    for (const pointer of pointers.slice(1)) gesture.drag(pointer);
    gesture.release?.(pointers.at(-1)!);
  }
  const readRows = () =>
    getEditableTileMap()
      .toJSObject()
      .layers[0]!.tiles.map((row) => row.map((id) => (id < 0 ? '.' : id)).join(''));
  return { editor, instance, stroke, readRows, getPlacement };
}

// The path lists cells as `x,y`, and the last column is where the instance ends up. In the first
// case, painting from -2,-1 adds two columns and one row before the old tiles, so the instance
// moves by -20, -10.
test.each<[string, string[], TileMapTileSelection, string, string[], number[]]>([
  ['a rectangle grows the grid', ['00'], brush('rectangle', 1), '-2,-1 0,-1', ['111.', '..00'], [-20, -10]],
  ['an empty grid moves to its first tiles', ['.'], brush('rectangle', 1), '3,2', ['1'], [30, 20]],
  ['a quick stroke leaves no gaps', ['0'], brush('freehand', 2), '1,0 5,0', ['022222'], [0, 0]],
  [
    'a fill stops at other tiles and edges',
    ['..0.', '.0..'],
    brush('floodfill', 1),
    '0,0',
    ['110.', '10..'],
    [0, 0],
  ],
  ['erasing trims the grid', ['012', '012'], { kind: 'erase' }, '-5,-5 0,9', ['12', '12'], [10, 0]],
])('%s', (_name, rows, tool, path, expected, position) => {
  const { editor, instance, stroke, readRows } = setUp(rows);
  stroke(tool, ...path.split(' ').map((cell) => cell.split(',').map(Number)));
  expect([readRows(), [instance.x, instance.y]]).toEqual([expected, position]);
  // Undo brings back the tiles, but leaves the chosen tool alone.
  editor.undo();
  expect([readRows(), editor.state.tileMapTileSelection]).toEqual([rows, tool]);
});

test('a pattern of tiles is not painted over millions of cells', () => {
  const showWarning = vi.spyOn(messageBoxes, 'showWarningBox').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { stroke, readRows } = setUp(['0']);
  const pattern = {
    ...brush('rectangle', 0),
    coordinates: [
      { x: 0, y: 0 },
      { x: 3, y: 3 },
    ],
  } as TileMapTileSelection;
  // The stroke covers about 70 million cells. It has to end in a single warning, with the map as
  // it was.
  stroke(pattern, [0, 0], [10_000, 7000]);
  expect([readRows(), showWarning.mock.calls.length]).toEqual([['0'], 1]);
});

test('the tiles of a turned and stretched map stay in place when it grows', () => {
  const { stroke, readRows, getPlacement, instance } = setUp(['00'], {
    angle: 30,
    customSize: true,
    width: 60,
    height: 20,
  });
  const before = getPlacement().toScene({ x: 5, y: 5 });
  stroke(brush('rectangle', 1), [-3, 1]);
  // The map was 20 × 10 pixels, so its scale is 3 × 2. Painting at -3,1 makes it 5 × 2 cells,
  // hence 5 × 10 × 3 = 150 and 2 × 10 × 2 = 40.
  expect([readRows(), instance.width, instance.height]).toEqual([['...00', '1....'], 150, 40]);
  // Three new columns on the left push the pixel at 5 to 35. The match is approximate because the
  // saved position is rounded to two decimals.
  expect(getPlacement().toScene({ x: 35, y: 5 })).toEqual({
    x: expect.closeTo(before.x),
    y: expect.closeTo(before.y),
  });
});

test('the picker goes back to the former tool with the tile under it', () => {
  const { editor, stroke } = setUp(['0.2']);
  stroke(brush('freehand', 0), [0, 0]);
  // The cell is empty, so the picker stays chosen.
  stroke({ kind: 'picker' }, [1, 0]);
  expect(editor.state.tileMapTileSelection).toEqual({ kind: 'picker' });
  stroke({ kind: 'picker' }, [2, 0]);
  expect(editor.state.tileMapTileSelection).toEqual(brush('freehand', 2));
});
