/** The painted tiles of a tile map instance, which its `tilemap` property holds as JSON. */
import type { Project, vnObject } from '@core/library';
import { isRecord } from '@core/tables/isRecord';
import { type AtlasGrid, getTileSet, isTileSetBadlyConfigured } from '@editor/project/tileMap/tileSet';
import { getErrorMessage } from '../../model/results';
import { computeTileMapAtlasGrid } from '../../resources/images';

export const simpleTileMapType = 'TileMap::SimpleTileMap';

export interface TileMapAtlas {
  /**
   * When it is not positive, no grid is computed from the image and `checkTileMap` refuses the
   * map.
   */
  tileSize: number;
  /**
   * What the object's own configuration says, kept beside `grid` so that both can be compared.
   */
  storedGrid: AtlasGrid;
  /** As the image has it; the stored one if the image can't be read. */
  grid: AtlasGrid;
}

/** The upper bits of a tile are its flips. */
const tileIdMask = 0x1fffffff;

export async function readTileMapAtlas(project: Project, object: vnObject): Promise<TileMapAtlas> {
  // The rest pattern takes what is left of the tile set, once its size and image are taken out, as
  // the stored grid.
  const { tileSize, atlasImage, ...storedGrid } = getTileSet(object);
  const computed = tileSize > 0 ? await computeTileMapAtlasGrid({ project, atlasImage, tileSize }) : null;
  return { tileSize, storedGrid, grid: computed?.success ? computed.grid : storedGrid };
}

/**
 * The cast is sound because `Number.isFinite` is false for anything that is not a number, and it
 * is tested first.
 */
const isPositive = (value: unknown): value is number => Number.isFinite(value) && (value as number) > 0;
const isCount = (value: unknown): value is number => isPositive(value) && Number.isInteger(value);
const getOtherKeys = (record: object, keys: string[]) =>
  Object.keys(record).filter((key) => !keys.includes(key));

/**
 * Null for text that doesn't parse, and for dimensions that are no positive integers. The text
 * `null` parses, but taking its fields throws inside the `try`, so it gives null as well. Callers
 * can divide by the result without meeting a zero.
 */
export function readTileMapDimensions(text: string): { dimX: number; dimY: number } | null {
  try {
    const { dimX, dimY } = JSON.parse(text);
    return isCount(dimX) && isCount(dimY) ? { dimX, dimY } : null;
  } catch {
    return null;
  }
}

/** Null unless there is exactly one well-formed layer. */
function readTiles(layers: unknown, dimX: number, dimY: number): unknown[] | null {
  const layer: unknown = Array.isArray(layers) && layers.length === 1 ? layers[0] : null;
  if (!isRecord(layer) || getOtherKeys(layer, ['id', 'alpha', 'tiles']).length > 0) return null;
  const { id, alpha, tiles } = layer;
  if (id !== 0 || typeof alpha !== 'number' || alpha < 0 || alpha > 1) return null;
  // The rows are checked before `flat`, so the result has dimX * dimY tiles, row by row. `flat`
  // opens one level only: a list written in place of a tile remains a list and fails the tile
  // check later.
  return Array.isArray(tiles) &&
    tiles.length === dimY &&
    tiles.every((row) => Array.isArray(row) && row.length === dimX)
    ? tiles.flat()
    : null;
}

/** Returns what is wrong with the text, or null. */
export function checkTileMap(text: string, { tileSize, grid }: TileMapAtlas): string | null {
  let map: unknown;
  try {
    map = JSON.parse(text);
  } catch (error) {
    return `\`tilemap\` is not valid JSON: ${getErrorMessage(error)}`;
  }
  // Comes before the checks of the content, since tile ids can only be judged against a grid with
  // columns and rows.
  if (!isPositive(tileSize) || isTileSetBadlyConfigured(grid))
    return 'the tile map object has no atlas grid: set its `atlasImage` and `tileSize` first (`change_object_properties_effects` with `raw_json`).';
  if (!isRecord(map)) return '`tilemap` must be a JSON object.';
  const otherKeys = getOtherKeys(map, ['tileWidth', 'tileHeight', 'dimX', 'dimY', 'layers']);
  if (otherKeys.length > 0) return `\`tilemap\` has unknown keys: ${otherKeys.join(', ')}.`;
  const { tileWidth, tileHeight, dimX, dimY, layers } = map;
  if (!isPositive(tileWidth) || !isPositive(tileHeight))
    return '`tilemap` `tileWidth` and `tileHeight` must be positive numbers.';
  if (!isCount(dimX) || !isCount(dimY)) return '`tilemap` `dimX` and `dimY` must be positive integers.';
  // `dimX` and `dimY` are known to be positive integers here, which the comparison with the row
  // lengths relies on.
  const tiles = readTiles(layers, dimX, dimY);
  if (!tiles)
    return `\`tilemap\` \`layers\` must be one layer {id: 0, alpha (0 to 1), tiles}, with \`tiles\` being ${dimY} rows of ${dimX} tiles.`;
  const { columnCount, rowCount } = grid;
  // The range takes a 32-bit value in signed or unsigned form, and `&` gives both the same id:
  // 2147483653 and -2147483643 are both tile 5 with the top bit set. On an atlas of 4 columns and
  // 2 rows, 5 passes and 8 doesn't. -1 is tested first because its masked id, 536870911, would be
  // far out of a normal atlas.
  const isTile = (tile: unknown) =>
    tile === -1 ||
    (typeof tile === 'number' &&
      Number.isInteger(tile) &&
      tile >= -(2 ** 31) &&
      tile < 2 ** 32 &&
      (tile & tileIdMask) < columnCount * rowCount);
  // An index tells "none found" apart from a wrong tile whatever its value, `null` included.
  const wrongIndex = tiles.findIndex((tile) => !isTile(tile));
  return wrongIndex < 0
    ? null
    : `\`tilemap\` has the tile ${JSON.stringify(tiles[wrongIndex])}: tiles are -1 (empty) or a tile id of the atlas of ${columnCount} columns and ${rowCount} rows (0 to ${columnCount * rowCount - 1}, row * ${columnCount} + column), with optional flip bits.`;
}
