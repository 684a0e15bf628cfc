/*
 * Checks the readers of Tiled, LDtk and painted maps from their raw data to the finished map. The
 * Tiled and LDtk tests go through a helper that plays the part of the game: it answers each
 * resource name that the reading generator yields with an object from memory. Layers are really
 * unpacked, with the same function that is passed in by the helper. Expected values are mostly
 * cells, tile definitions and hit boxes, and damaged input is recognized by a piece of its error
 * message.
 */
import { gzipSync, zlibSync } from 'fflate';
import { describe, expect, test } from 'vitest';
import { tiledMap, tiledTileset } from '../../../testing/extensionObjects';
import { flippedOnX } from './cells';
import type { EditableTileMap } from './EditableTileMap';
import { everywhere, findHitBoxes } from './findHitBoxes';
import { inflateTileLayer } from './inflate';
import type { FreeLayer } from './layers';
import { completeTileSet, readPaintedTileMap } from './readPaintedTileMap';
import { readTileMapFiles } from './readTileMapFiles';

/**
 * The map goes under the name "map", and `others` holds further files by resource name. A path
 * "sub/file" inside any of them leads to the resource "linked".
 */
function read(
  map: unknown,
  others: Record<string, unknown> = {},
  { tilesetJsonFile = '', levelIndex = 0 } = {},
) {
  const files: Record<string, unknown> = { map, ...others };
  const reading = readTileMapFiles(
    { tilemapJsonFile: 'map', tilesetJsonFile, levelIndex },
    (): Record<string, string> => ({ 'sub/file': 'linked' }),
    inflateTileLayer,
  );
  // The first call runs up to the first name. Each later one hands over the JSON for the name just
  // yielded, or undefined if there is none, and the value of the finished generator is the map.
  let step = reading.next();
  while (!step.done) step = reading.next(files[step.value]);
  return step.value;
}
const getTiles = (map: EditableTileMap) => map.toJSObject().layers[0]!.tiles;

describe('Tiled', () => {
  // Ids as Tiled counts them: tile 1, nothing, tile 2 with a flip flag, and tile 2. In two columns
  // they become [0, -1] and [0x80000001, 1].
  const bytes = new Uint8Array(new Uint32Array([1, 0, 0x80000002, 2]).buffer);
  // One uncompressed block: the library only decompresses.
  const zstd = [0x28, 0xb5, 0x2f, 0xfd, 0x20, 16, 16 * 8 + 1, 0, 0, ...bytes];

  test.each([
    ['', bytes],
    ['zlib', zlibSync(bytes)],
    ['gzip', gzipSync(bytes)],
    ['zstd', zstd],
  ])('reads layers in Base64, compressed with "%s"', (compression, data) => {
    // The empty compression skips unpacking, so its row covers plain Base64.
    const layers = [{ type: 'tilelayer', compression, data: Buffer.from(data).toString('base64') }];
    expect(getTiles(read(tiledMap(2, [0, 0, 0, 0], { layers })))).toEqual([
      [0, -1],
      [0x80000001, 1],
    ]);
  });

  test.each([
    ['zlib', zlibSync(new Uint8Array(2 ** 20))],
    ['gzip', gzipSync(new Uint8Array(2 ** 20))],
    // 2 GB: blocks that repeat a byte.
    [
      'zstd',
      [0x28, 0xb5, 0x2f, 0xfd, 0, 0xa0, ...Array(1000).fill([0xfa, 0xff, 0xff, 0]).flat(), 3, 0, 0, 0],
    ],
  ])('refuses a layer that unpacks to more than its tiles, compressed with "%s"', (compression, data) => {
    const layers = [{ type: 'tilelayer', compression, data: Buffer.from(data).toString('base64') }];
    // One cell needs 4 bytes and the unpacking gets room for 8, so more than one id comes back and
    // the count doesn't match. The message shows that this check refused the layer, not a lack of
    // memory.
    expect(() => read(tiledMap(1, [0], { layers }))).toThrow("don't fit");
  });

  test('joins the chunks of an infinite map, also left of the origin, unless they overlap', () => {
    // Two chunks of one cell, with the ids 1 and 2. The area runs from x = -2 up to 2, so they end
    // up in the first and last of four cells.
    const chunks = [-2, 1].map((x, index) => ({ x, y: 0, width: 1, height: 1, data: [index + 1] }));
    expect(
      getTiles(read(tiledMap(1, [0], { infinite: true, layers: [{ type: 'tilelayer', chunks }] }))),
    ).toEqual([[0, -1, -1, 1]]);
    // Five chunks of one cell claim more than the four cells of the area, and the fifth brings the
    // count of free cells to -1.
    const layers = [{ type: 'tilelayer', chunks: [chunks[0], chunks[1], chunks[0], chunks[0], chunks[0]] }];
    expect(() => read(tiledMap(1, [0], { infinite: true, layers }))).toThrow('overlap');
  });

  test('hands the settings of a group down to its layers', () => {
    const layer = { id: 7, type: 'tilelayer', data: [1], opacity: 0.5, offsetx: 1 };
    const [read7] = read(
      tiledMap(1, [1], {
        layers: [{ type: 'group', visible: false, opacity: 0.5, offsetx: 2, layers: [layer] }],
      }),
    ).getLayers();
    // The id is the layer's own. It is hidden by its group, and its numbers combine with those of
    // the group: 0.5 * 0.5 = 0.25 and 2 + 1 = 3.
    expect([read7!.id, read7!.isVisible(), read7!.alpha, read7!.offsetX]).toEqual([7, false, 0.25, 3]);
  });

  test.each([
    ['own', ''],
    ['linked', 'chosen'],
  ])('finds tiles in an embedded tileset and in one of its %s file', (_name, tilesetJsonFile) => {
    // The second tileset is a reference, and its first global id of 3 means that its tiles start
    // at 2 in the map. That number stays with the map's entry and isn't taken from the tileset's
    // file.
    const tilesets = [tiledTileset, { firstgid: 3, source: 'sub/file' }];
    const other = { ...tiledTileset, image: 'other.png', margin: 1, spacing: 2 };
    // Without a chosen file, the source path leads to "linked". With one, the chosen file replaces
    // the first tileset that has a source, so "linked" isn't asked for.
    const map = read(
      tiledMap(1, [1], { tilesets }),
      { [tilesetJsonFile || 'linked']: other },
      { tilesetJsonFile },
    );
    // Id 3 is tile 1 of the second tileset: x = 1 + (16 + 2) = 19 and y = 1. Id 4 would be its
    // tile 2, which is past its tile count.
    expect([1, 3, 4].map((id) => map.getTileDefinition(id))).toMatchObject([
      { image: 'tiles.png', x: 16 },
      { image: 'other.png', x: 19, y: 1 },
      undefined,
    ]);
  });

  test('reads the tilesets of old files: without a count of columns, and with an object of tiles', () => {
    const { columns, tilecount, ...tileset } = tiledTileset;
    // A width of 33 leaves room for two tiles of 16, and the odd pixel is rounded away. The key 1
    // has to become the tile's id.
    const tilesets = [{ ...tileset, imagewidth: 33, tiles: { 1: { type: 'wall' } } }];
    const map = read(tiledMap(2, [1, 2], { tilesets }));
    // With two columns, tile 1 is at the right of the first row and tile 2 starts the second.
    expect([map.getTileDefinition(1)?.x, map.getTileDefinition(2)?.y]).toEqual([16, 16]);
    expect(findHitBoxes(map, { tag: 'wall', layerId: null }, everywhere)).toHaveLength(1);
    // Here the image width is missing too, so there is nothing to count columns from.
    expect(() => read(tiledMap(1, [1], { tilesets: [tileset] }))).toThrow('how wide its image is');
  });

  // One cell this far out stretches the area to 4096 by 4096. The layers hardly hold any data, but
  // each would need cells for all of it.
  const chunks = [{ x: 4095, y: 4095, width: 1, height: 1, data: [1] }];
  const manyLayers = tiledMap(1, [1], {
    infinite: true,
    layers: Array(5).fill({ type: 'tilelayer', chunks }),
  });

  // An outline with as many corners as wanted. The class matters: objects in a layer are only
  // checked and read if they have one.
  const zigzag = (corners: number) => ({
    x: 0,
    y: 0,
    class: 'wall',
    polygon: Array.from({ length: corners }, (_, index) => ({ x: index % 2, y: (index * 7) % corners })),
  });
  const withShapes = (...objects: object[]) =>
    tiledMap(1, [1], { layers: [{ type: 'objectgroup', objects }] });
  // Hit boxes of a tile are read when it is first looked up. This map must be refused before that,
  // while it is being read.
  const tileWithShape = { id: 0, objectgroup: { objects: [zigzag(100_000)] } };

  // The messages tell the checks apart. A height of 2, for example, asks for two ids where the
  // data has one.
  test.each([
    [{ some: 'json' }, 'is not a map'],
    [tiledMap(1, [1], { orientation: 'isometric' }), 'orthogonal'],
    [tiledMap(1, [1], { width: 1e6, height: 1e6 }), "can't have"],
    [tiledMap(1, [1], { height: 2 }), "don't fit"],
    [manyLayers, "can't have 5 layers"],
    [tiledMap(1, [1], { tilewidth: 0 }), 'no size'],
    [withShapes(zigzag(100_000)), 'too many corners'],
    [withShapes(...Array(100).fill(zigzag(1000))), 'too many corners'],
    [tiledMap(1, [1], { tilesets: [{ ...tiledTileset, tiles: [tileWithShape] }] }), 'too many corners'],
  ])('refuses a damaged map (%#)', (data, message) => expect(() => read(data)).toThrow(message));

  describe('hit boxes', () => {
    const shapes = (type: string, ...objects: object[]) => ({ type, objectgroup: { objects } });
    // Has no class itself, so it collides under the class of its tile.
    const slope = {
      x: 0,
      y: 0,
      polygon: [
        { x: 0, y: 16 },
        { x: 16, y: 16 },
        { x: 16, y: 8 },
      ],
    };
    // Its own class takes precedence over that of the tile. The corner at 8, 8 is a notch, so the
    // outline isn't convex and has to be split in two.
    const arrow = {
      x: 0,
      y: 0,
      class: 'arrow',
      polygon: [
        [0, 0],
        [16, 8],
        [0, 16],
        [8, 8],
      ].map(([x, y]) => ({ x, y })),
    };
    const tilesets = [
      {
        ...tiledTileset,
        tiles: [
          { id: 0, ...shapes('slope', slope, arrow) },
          { id: 1, class: 'wall' },
        ],
      },
    ];
    // Without a layer id, it searches all layers.
    const find = (width: number, data: number[], tag: string, layerId: number | null = null) =>
      findHitBoxes(read(tiledMap(width, data, { tilesets })), { tag, layerId }, everywhere);

    test('full tiles are joined into rectangles', () => {
      // The 2 by 2 block becomes one square of 32. The two tiles in the last row have an empty
      // cell between them and stay apart.
      expect(find(3, [2, 2, 0, 2, 2, 0, 2, 0, 2], 'wall')).toEqual([
        [0, 0, 32, 0, 32, 32, 0, 32],
        [0, 32, 16, 32, 16, 48, 0, 48],
        [32, 32, 48, 32, 48, 48, 32, 48],
      ]);
    });
    test('every tile is solid in a map that says nothing of collisions', () => {
      // With no tile details, there is no class or shape left in the tilesets, so full boxes are
      // made with an empty tag. The two neighbors join into one box of 32 by 16.
      const map = read(tiledMap(3, [2, 1, 0], { tilesets: [{ ...tiledTileset, tiles: [] }] }));
      expect(findHitBoxes(map, { tag: '', layerId: null }, everywhere)).toEqual([
        [0, 0, 32, 0, 32, 16, 0, 16],
      ]);
      // Solid by default doesn't mean solid under any name: a class that no tile has finds
      // nothing.
      expect(findHitBoxes(map, { tag: 'wall', layerId: null }, everywhere)).toEqual([]);
    });
    test('no more are made than there is room for', () => {
      const map = read(tiledMap(50, Array(100).fill(1), { tilesets }));
      // The limit is 10 for 100 tiles with shapes. The check leaves a little slack and accepts up
      // to 14.
      expect(findHitBoxes(map, { tag: '', layerId: null }, everywhere, 10).length).toBeLessThan(15);
    });
    test('shapes are flipped with their tile', () => {
      // The first flag mirrors x, so the corner at 16, 8 moves to 0, 8. The other swaps x and y,
      // which makes it 8, 16, and the second column adds 16 to x: 24, 16.
      expect(find(2, [0x80000001, 0x20000001], 'slope')).toEqual([
        [16, 16, 0, 16, 0, 8],
        [32, 0, 32, 16, 24, 16],
      ]);
    });
    test.each([
      ['arrow', null, 2],
      ['', null, 3],
      ['wall', 1, 1],
      ['wall', 2, 0],
      ['water', null, 0],
    ])('the class "%s" on layer %s has %i convex polygons', (tag, layerId, count) => {
      expect(find(2, [1, 2], tag, layerId)).toHaveLength(count);
    });
  });
});

test('reads a level of LDtk from its own file, back to front, and cuts off what sticks out', () => {
  const layer = (...gridTiles: object[]) => ({ __tilesetDefUid: 4, gridTiles });
  const level = {
    pxWid: 24,
    pxHei: 16,
    layerInstances: [layer({ px: [16, 0], src: [16, 0], f: 1 }), layer()],
  };
  // The level to read sits at index 1 and only points to its file, so the size and layers come
  // from "linked".
  const project = {
    defs: { tilesets: [{ uid: 4, relPath: 'tiles.png', tileGridSize: 16 }] },
    levels: [{}, { externalRelPath: 'sub/file' }],
  };
  const map = read(project, { linked: level }, { levelIndex: 1 });
  // Layers are listed from the back, so the last one in the file comes first, while the ids keep
  // the positions in the file.
  expect([map.getWidth(), ...map.getLayers().map(({ id }) => id)]).toEqual([24, 1, 0]);
  expect((map.getLayers()[1] as FreeLayer).tiles).toEqual([{ cell: flippedOnX, left: 16, bottom: 16 }]);
  // Flipped on x, the part that stays visible comes from the right half of the source tile: 16 + 8
  // = 24.
  expect(map.getTileDefinition(0)).toEqual({ image: 'tiles.png', x: 24, y: 0, width: 8, height: 16 });
  expect(() => read(project, {}, { levelIndex: 2 })).toThrow('no level');
});

test('shows the layers of LDtk whose images games can read, and names the others', () => {
  const layers = [1, 2].map((uid) => ({
    __tilesetDefUid: uid,
    gridTiles: [{ px: [0, 0], src: [0, 0], f: 0 }],
  }));
  const tilesets = ['a.aseprite', 'b.png'].map((relPath, index) => ({
    uid: index + 1,
    relPath,
    tileGridSize: 16,
  }));
  const map = read({ defs: { tilesets }, levels: [{ pxWid: 16, pxHei: 16, layerInstances: layers }] });
  // The layer with the PNG is second in the file and so first here. The other one is kept, without
  // tiles.
  expect(map.getLayers().map((layer) => layer.getTileCount())).toEqual([1, 0]);
  expect(map.problem).toContain('"a.aseprite"');
});

test('a painted map grows, is trimmed, and reads back what it wrote', () => {
  // An atlas of two tiles, so 0 and 1 are the valid ids. The tile size isn't given and falls back
  // to 8, which the record below repeats.
  const tileSet = completeTileSet({ columnCount: 2, rowCount: 1 });
  const map = readPaintedTileMap('', tileSet);
  expect(map.isEmpty()).toBe(true);
  map.increaseDimensions(40, 2, 1, 1);
  map.setTile(1, 1, 0, 0);
  map.flipTileOnX(1, 1, 0, true);
  map.setTile(3, 1, 0, 1);
  // Neither an id outside of the atlas nor a flip makes a tile.
  map.setTile(0, 0, 0, 2);
  // The cell is empty, so there is nothing to flip.
  map.flipTileOnY(0, 2, 0, false);
  expect(map.trimEmptyColumnsAndRowToFitLayer(0)).toEqual({
    shiftedColumns: 1,
    shiftedRows: 1,
    poppedColumns: 39,
    poppedRows: 1,
  });
  // What remains after trimming: the row from the first tile to the last, with the gap between
  // them as -1. The first is tile 0 with the flag for a flip on x.
  const record = {
    tileWidth: 8,
    tileHeight: 8,
    dimX: 3,
    dimY: 1,
    layers: [{ id: 0, alpha: 1, tiles: [[0x80000000, -1, 1]] }],
  };
  // The stated size has to match the tiles that are there. A short text that claims a huge grid is
  // refused instead of being filled up.
  expect(() => readPaintedTileMap(JSON.stringify({ ...record, dimX: 4096, dimY: 4096 }), tileSet)).toThrow(
    'incomplete',
  );
  expect(readPaintedTileMap(JSON.stringify(map.toJSObject()), tileSet).toJSObject()).toEqual(record);

  // Trimming has shifted the tiles, so they are now at 0 and 2 in the top row.
  for (const x of [0, 2]) map.removeTile(x, 0, 0);
  map.trimEmptyColumnsAndRowToFitLayer(0);
  // An empty map shrinks to a single empty cell, not to no cells.
  expect([map.isEmpty(), getTiles(map)]).toEqual([true, [[-1]]]);
});
