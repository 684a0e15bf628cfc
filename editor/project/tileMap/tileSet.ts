import type { ObjectConfiguration, vnObject } from '@core/library';
import type { Cell } from './TileMapTileSelection';

export interface TileSet {
  rowCount: number;
  columnCount: number;
  tileSize: number;
  /** The name of the image resource. */
  atlasImage: string;
}

/** The tile set of a tile map object. */
export const getTileSet = (object: vnObject): TileSet => getTileSetOfConfiguration(object.getConfiguration());

export function getTileSetOfConfiguration(configuration: ObjectConfiguration): TileSet {
  const properties = configuration.getProperties();
  const read = (name: string): string => properties.get(name).getValue();
  return {
    rowCount: Number.parseFloat(read('rowCount')),
    columnCount: Number.parseFloat(read('columnCount')),
    tileSize: Number.parseFloat(read('tileSize')),
    atlasImage: read('atlasImage'),
  };
}

export type AtlasGrid = Pick<TileSet, 'rowCount' | 'columnCount'>;

export const getTilesWithHitBox = (configuration: ObjectConfiguration): number[] =>
  configuration.getProperties().get('tilesWithHitBox').getValue().split(',').filter(Boolean).map(Number);

/** Sets the grid, and drops the hit boxes of the tiles that are gone. */
export function setAtlasGrid(configuration: ObjectConfiguration, { columnCount, rowCount }: AtlasGrid): void {
  const remaining = getTilesWithHitBox(configuration).filter((id) => id < columnCount * rowCount);
  configuration.updateProperty('columnCount', String(columnCount));
  configuration.updateProperty('rowCount', String(rowCount));
  configuration.updateProperty('tilesWithHitBox', remaining.join(','));
}

/** Whether the columns and rows of the atlas are unset or invalid. */
export const isTileSetBadlyConfigured = ({ rowCount, columnCount }: AtlasGrid): boolean =>
  [rowCount, columnCount].some((count) => !Number.isInteger(count) || count <= 0);

/** Tiles are numbered row by row, from 0. */
export const getTileIdFromCoordinates = ({ x, y, columnCount }: Cell & { columnCount: number }): number =>
  y * columnCount + x;

export const getTileCoordinatesFromId = ({ id, columnCount }: { id: number; columnCount: number }): Cell => ({
  x: id % columnCount,
  y: Math.floor(id / columnCount),
});
