import type { vnObject } from '@core/library';

export interface TileSet {
  rowCount: number;
  columnCount: number;
  tileSize: number;
  /** The name of the image resource. */
  atlasImage: string;
}

/** The tile set of a tile map object. */
export function getTileSet(object: vnObject): TileSet {
  const properties = object.getConfiguration().getProperties();
  const read = (name: string): string => properties.get(name).getValue();
  return {
    rowCount: Number.parseFloat(read('rowCount')),
    columnCount: Number.parseFloat(read('columnCount')),
    tileSize: Number.parseFloat(read('tileSize')),
    atlasImage: read('atlasImage'),
  };
}

/** Whether the columns and rows of the atlas are unset or invalid. */
export const isTileSetBadlyConfigured = ({
  rowCount,
  columnCount,
}: Pick<TileSet, 'rowCount' | 'columnCount'>): boolean =>
  [rowCount, columnCount].some((count) => !Number.isInteger(count) || count <= 0);
