/*
 * Turns the parsed JSON of a Tiled map into an EditableTileMap. Groups are flattened first, then
 * the area that the tile layers share is worked out, and sizes, layer counts and outlines are
 * checked before any cells are allocated. After that the layers are decoded into cells that hold a
 * zero-based tile id plus flip flags. Tile definitions are left for later: the map gets a finder
 * that looks an id up in the tilesets on demand and remembers the answer.
 */
import { emptyCell } from './cells';
import { checkDimensions, EditableTileMap, maxCellCount, type TileDefinition } from './EditableTileMap';
import { FreeLayer, type LayerSettings, TileLayer } from './layers';
import type { TiledChunk, TiledLayer, TiledMap, TiledTile, TiledTileset } from './tiledFormat';
import { checkOutlines, getClass, readHitBoxes } from './tiledShapes';

/**
 * Decoded layer data holds one unsigned 32-bit id for each cell. The inflating code also uses this
 * size, to leave room for one id too many.
 */
export const bytesPerTile = 4;

/** `size` is how many bytes a sound layer has. */
export type Inflate = (bytes: Uint8Array, compression: string, size: number) => Uint8Array;

/** The limit for one map: each layer has a cell for every tile, however little its file says. */
const mostCellsInLayers = 4 * maxCellCount;

type Tileset = TiledMap['tilesets'][number];

/** Tiled counts tiles from 1, and has a fourth flag that only hexagonal maps use. */
function toCell(globalId: number): number {
  // Drops the four flag bits, so that an id of 0 counts as empty even when flags are set on it.
  const id = globalId & 0x0fffffff;
  // Keeps the upper three flags and makes the id zero-based: 0x80000002 becomes 0x80000001. The
  // bit operators give a signed number, which is what the Int32Array of a layer stores.
  return id === 0 ? emptyCell : (globalId & 0xe0000000) | (id - 1);
}

/** Reads a map whose tilesets are all embedded. Throws when it is damaged. */
export function readTiledMap(map: TiledMap, inflate: Inflate): EditableTileMap {
  const { orientation = 'orthogonal', tilewidth: tileWidth, tileheight: tileHeight, tilesets } = map;
  if (orientation !== 'orthogonal')
    throw new Error(`Only orthogonal maps are supported, this one is ${orientation}.`);
  // A tileset without an image of its own passes, since its tiles can bring their own. With an
  // image, the column count is needed to find a tile in it.
  for (const tileset of tilesets)
    if (tileset.image && !countColumns(tileset))
      throw new Error(`The tileset "${tileset.name ?? tileset.image}" doesn't say how wide its image is.`);
  const layers = [...flattenLayers(map.layers, noGroup)];
  // The chunks of all layers go into one area, so that the same index means the same place in
  // every tile layer.
  const area = getArea(
    map,
    layers.flatMap(([layer]) => layer.chunks ?? []),
  );
  // Has to come before the layers are read, because each tile layer allocates the whole area, even
  // if its chunks fill one cell of it.
  checkDimensions(area.width, area.height);
  const count = layers.filter(([{ type }]) => type === 'tilelayer').length;
  if (area.width * area.height * count > mostCellsInLayers)
    throw new Error(
      `A tile map of ${area.width} by ${area.height} cells can't have ${count} layers of tiles.`,
    );
  // Shapes of tiles are only read when a tile is first needed, in the middle of a game.
  checkOutlines([
    ...tilesets.flatMap(({ tiles = [] }) => tiles.flatMap((tile) => tile.objectgroup?.objects ?? [])),
    ...layers.flatMap(([{ objects = [] }]) => objects.filter(getClass)),
  ]);

  const readTileLayer = (layer: TiledLayer, settings: LayerSettings) => {
    // Starts out empty, so cells that no chunk covers have no tile.
    const cells = new Int32Array(area.width * area.height).fill(emptyCell);
    let freeCount = cells.length;
    // A layer without chunks is treated as a single chunk that covers the whole area.
    for (const chunk of layer.chunks ?? [{ ...area, data: layer.data ?? [] }]) {
      checkDimensions(chunk.width, chunk.height);
      const count = chunk.width * chunk.height;
      // A short file can repeat a large chunk for hours.
      freeCount -= count;
      if (freeCount < 0) throw new Error('The chunks of a layer overlap.');
      // The expected count goes along so that unpacking can stop early. The length check that
      // follows turns both too few and too many ids into an error.
      const ids = decode(chunk.data, layer.compression, inflate, count);
      if (ids.length !== count) throw new Error("The tiles of a layer don't fit its size.");
      // The index of the chunk's top left cell. With an area that starts at x = -2, a chunk at x =
      // 1 in the top row starts at index 3.
      const start = (chunk.y - area.y) * area.width + chunk.x - area.x;
      // Steps through the chunk row by row, but moves on by the width of the area. For a chunk 2
      // cells wide that starts at 5 in an area 10 wide, i = 3 lands in 5 + 10 + 1 = 16.
      for (let i = 0; i < ids.length; i++)
        cells[start + Math.floor(i / chunk.width) * area.width + (i % chunk.width)] = toCell(ids[i]!);
    }
    return new TileLayer(settings, area.width, area.height, cells);
  };
  // Objects are placed in pixels from the map's origin, while the grid begins at the corner of the
  // area. If that is at x = -2 with tiles 16 wide, the layer moves 32 to the right to stay in line
  // with the tiles.
  const readObjectLayer = ({ objects = [] }: TiledLayer, settings: Required<LayerSettings>) =>
    new FreeLayer(
      {
        ...settings,
        offsetX: settings.offsetX - area.x * tileWidth,
        offsetY: settings.offsetY - area.y * tileHeight,
      },
      [],
      // Objects mark what a game puts there itself, so they aren't drawn. Those with a class can collide.
      objects.filter(getClass).flatMap((object) => readHitBoxes(object, '')),
    );

  return new EditableTileMap({
    tileWidth,
    tileHeight,
    columns: area.width,
    rows: area.height,
    layers: layers.map(([layer, settings]) =>
      layer.type === 'tilelayer' ? readTileLayer(layer, settings) : readObjectLayer(layer, settings),
    ),
    findTile: makeTileFinder(tilesets, !saysWhatCollides(tilesets, layers)),
    atlasImage: tilesets.find(({ image }) => image)?.image,
    overhang: Math.max(
      0,
      ...tilesets.map((tileset) => getOverhang(tileset, Math.min(tileWidth, tileHeight))),
    ),
  });
}

/**
 * A single class or tile shape anywhere is enough to turn off the rule that all tiles are solid.
 */
function saysWhatCollides(
  tilesets: readonly Tileset[],
  layers: readonly (readonly [TiledLayer, unknown])[],
): boolean {
  return (
    tilesets.some(({ tiles = [] }) => tiles.some((tile) => getClass(tile) || tile.objectgroup)) ||
    layers.some(([{ objects = [] }]) => objects.some(getClass))
  );
}

/**
 * What the outermost layers inherit: values that change nothing. Its id isn't passed on.
 */
const noGroup = { id: 0, visible: true, alpha: 1, tint: 0xffffff, offsetX: 0, offsetY: 0 };

/** Tiled writes "#RRGGBB" or "#AARRGGBB", and the "#" may be missing. */
function readColor(text: string): { color: number; alpha: number } | null {
  // Text that doesn't match, such as the empty text of a layer without a tint, gives null.
  // "#80ff0000" gives the color 0xff0000 and an alpha of 128 / 255.
  const [, alpha = 'ff', color] = /^#?([\da-f]{2})?([\da-f]{6})$/i.exec(text) ?? [];
  return color ? { color: parseInt(color, 16), alpha: parseInt(alpha, 16) / 255 } : null;
}

/**
 * Works on red, green and blue separately, with 255 as one: 0xff8000 times 0x80ffff is 0x808000.
 */
const multiplyColors = (a: number, b: number): number =>
  [16, 8, 0].reduce(
    (sum, shift) => sum | (Math.round((((a >> shift) & 255) * ((b >> shift) & 255)) / 255) << shift),
    0,
  );

/** The layers in a group are as visible, as opaque, as tinted and as far off as the group. */
function* flattenLayers(
  layers: readonly TiledLayer[],
  group: Required<LayerSettings>,
): Generator<[TiledLayer, Required<LayerSettings>]> {
  // Keeps the order of the file. A group itself isn't yielded, its layers take its place. A layer
  // without an id gets its index within its own group.
  for (const [index, layer] of layers.entries()) {
    const tint = readColor(layer.tintcolor ?? '');
    const settings = {
      id: layer.id ?? index,
      visible: group.visible && (layer.visible ?? true),
      alpha: group.alpha * (layer.opacity ?? 1) * (tint?.alpha ?? 1),
      tint: tint ? multiplyColors(group.tint, tint.color) : group.tint,
      offsetX: group.offsetX + (layer.offsetx ?? 0),
      offsetY: group.offsetY + (layer.offsety ?? 0),
    };
    if (layer.type === 'group') yield* flattenLayers(layer.layers ?? [], settings);
    else yield [layer, settings];
  }
}

/** In cells. An infinite map is as large as its chunks, which can lie left of and above the origin. */
function getArea({ infinite, width, height }: TiledMap, chunks: readonly TiledChunk[]) {
  if (!infinite) return { x: 0, y: 0, width, height };
  // Begins with the cell at the origin, so a map without chunks still has one cell. Chunks one
  // cell wide at x = -2 and x = 1 give left -2 and right 2, a width of 4.
  let [left, top, right, bottom] = [0, 0, 1, 1];
  for (const chunk of chunks) {
    left = Math.min(left, chunk.x);
    top = Math.min(top, chunk.y);
    right = Math.max(right, chunk.x + chunk.width);
    bottom = Math.max(bottom, chunk.y + chunk.height);
  }
  return { x: left, y: top, width: right - left, height: bottom - top };
}

/**
 * Returns global ids, flags included. Data is either a plain array, which is passed through, or
 * Base64 text of bytes that may be compressed.
 */
function decode(
  data: TiledChunk['data'],
  compression: string | undefined,
  inflate: Inflate,
  count: number,
): ArrayLike<number> {
  if (typeof data !== 'string') return data;
  const stored = Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
  const bytes = compression ? inflate(stored, compression, count * bytesPerTile) : stored;
  // The unpacked bytes can be a part of a larger buffer, so the view must take over their offset
  // and length.
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  // For large maps, a loop is ten times as fast as `Uint32Array.from`.
  const ids = new Uint32Array(bytes.length / bytesPerTile);
  // The last argument asks for little-endian order, whatever the machine uses.
  for (let i = 0; i < ids.length; i++) ids[i] = view.getUint32(i * bytesPerTile, true);
  return ids;
}

/**
 * How far a tile can reach beyond its cell, in pixels. Tiles of 16 by 48 with an offset of -8 on
 * y, in cells of 16, give 32 + 8 = 40.
 */
const getOverhang = ({ tilewidth = 0, tileheight = 0, tileoffset }: TiledTileset, cellSize: number): number =>
  Math.max(0, tilewidth - cellSize, tileheight - cellSize) +
  Math.max(Math.abs(tileoffset?.x ?? 0), Math.abs(tileoffset?.y ?? 0));

/**
 * The finder takes zero-based ids, as cells hold them. Tilesets are sorted from the highest first
 * id down, so the first one that starts at or below an id owns it. With tilesets that start at 0
 * and 2, id 3 is tile 1 of the second.
 */
function makeTileFinder(tilesets: readonly Tileset[], areAllSolid: boolean) {
  const lastFirst = tilesets
    .map((tileset) => ({
      tileset,
      firstId: (tileset.firstgid ?? 1) - 1,
      details: new Map(tileset.tiles?.map((tile) => [tile.id, tile])),
    }))
    .sort((a, b) => b.firstId - a.firstId);
  const read = (id: number) => {
    const found = lastFirst.find(({ firstId }) => firstId <= id);
    if (!found || !Number.isInteger(id)) return undefined;
    const ownId = id - found.firstId;
    return readTile(found.tileset, found.details.get(ownId) ?? { id: ownId }, found.firstId, areAllSolid);
  };
  const tiles = new Map<number, TileDefinition | undefined>();
  return (id: number) => {
    // Asks with `has`, so that ids without a tile are remembered as well.
    if (!tiles.has(id)) tiles.set(id, read(id));
    return tiles.get(id);
  };
}

/**
 * Frames of an animation are numbered within the tileset, so its first id is added to get ids that
 * the finder understands. A class on a tile that has no shapes makes the full tile collide under
 * that class.
 */
function readTile(
  tileset: TiledTileset,
  tile: TiledTile,
  firstId: number,
  areAllSolid: boolean,
): TileDefinition | undefined {
  const picture = findPicture(tileset, tile);
  if (!picture) return undefined;
  const tag = getClass(tile);
  const hitBoxes = (tile.objectgroup?.objects ?? []).flatMap((object) => readHitBoxes(object, tag));
  return {
    ...picture,
    offsetX: tileset.tileoffset?.x,
    offsetY: tileset.tileoffset?.y,
    frames: tile.animation?.map(({ tileid }) => firstId + tileid),
    hitBoxes,
    // Without any class or shape in the map, its author expects the ground to carry.
    fullHitBoxTag: areAllSolid || (tag && hitBoxes.length === 0) ? tag : undefined,
  };
}

/**
 * A tile with its own image may be a part of it, and otherwise takes all of it. Other tiles are
 * cut from the tileset's image: with a margin of 1, a spacing of 2 and tiles of 16, tile 1 is at x
 * = 1 + 18 = 19. Ids from the tile count on have no picture.
 */
function findPicture(tileset: TiledTileset, tile: TiledTile) {
  if (tile.image) {
    const { image, x = 0, y = 0, width = tile.imagewidth ?? 0, height = tile.imageheight ?? 0 } = tile;
    return { image, x, y, width, height };
  }
  const { image, tilewidth = 0, tileheight = 0, margin = 0, spacing = 0, transparentcolor = '' } = tileset;
  const columns = countColumns(tileset);
  if (!image || !columns || tile.id >= (tileset.tilecount ?? Infinity)) return undefined;
  return {
    image,
    x: margin + (tile.id % columns) * (tilewidth + spacing),
    y: margin + Math.floor(tile.id / columns) * (tileheight + spacing),
    width: tilewidth,
    height: tileheight,
    transparentColor: readColor(transparentcolor)?.color,
  };
}

/**
 * The last column has no spacing after it, hence the one added: an image 35 wide with margin 1,
 * spacing 2 and tiles of 16 has 36 / 18 = 2 columns. Sizes that are all missing give 0 / 0, which
 * ends up as 0.
 */
const countColumns = ({
  columns,
  imagewidth = 0,
  tilewidth = 0,
  margin = 0,
  spacing = 0,
}: TiledTileset): number =>
  columns || Math.floor((imagewidth - margin + spacing) / (tilewidth + spacing)) || 0;
