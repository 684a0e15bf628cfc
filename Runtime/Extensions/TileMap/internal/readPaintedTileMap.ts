import { emptyCell } from './cells';
import {
  checkDimensions,
  EditableTileMap,
  type PaintedTileMapRecord,
  type TileDefinition,
} from './EditableTileMap';
import { TileLayer } from './layers';

/** The content of a painted tile map object. */
export interface PaintedTileSet {
  atlasImage: string;
  rowCount: number;
  columnCount: number;
  tileSize: number;
  /** Ids, separated by commas. */
  tilesWithHitBox: string;
}

export const completeTileSet = (content: Partial<PaintedTileSet> = {}): PaintedTileSet => ({
  atlasImage: content.atlasImage ?? '',
  rowCount: content.rowCount ?? 4,
  columnCount: content.columnCount ?? 4,
  tileSize: content.tileSize ?? 8,
  tilesWithHitBox: content.tilesWithHitBox ?? '',
});

/** The tag of the tiles that were given a hit box. */
export const paintedHitBoxTag = 'collision';

/** Reads the "tilemap" property of an instance: an empty text is an empty map. Throws when it is damaged. */
export function readPaintedTileMap(text: string, tileSet: PaintedTileSet): EditableTileMap {
  const { dimX = 1, dimY = 1, layers = [] }: Partial<PaintedTileMapRecord> = JSON.parse(text || '{}');
  checkDimensions(dimX, dimY);
  const { alpha = 1, tiles = [] } = layers[0] ?? {};
  const cells = new Int32Array(dimX * dimY).fill(emptyCell);
  for (let y = 0; y < dimY; y++)
    for (let x = 0; x < dimX; x++) cells[y * dimX + x] = tiles[y]?.[x] ?? emptyCell;

  return new EditableTileMap({
    // The object's size counts, not the one that the map was painted with.
    tileWidth: tileSet.tileSize,
    tileHeight: tileSet.tileSize,
    columns: dimX,
    rows: dimY,
    layers: [new TileLayer({ id: 0, alpha }, dimX, dimY, cells)],
    findTile: makeTileFinder(tileSet),
  });
}

function makeTileFinder({ atlasImage, rowCount, columnCount, tileSize, tilesWithHitBox }: PaintedTileSet) {
  const colliding = new Set(tilesWithHitBox.split(',').filter(Boolean).map(Number));
  const tiles = new Map<number, TileDefinition>();
  return (id: number): TileDefinition | undefined => {
    if (!tiles.has(id) && Number.isInteger(id) && id >= 0 && id < rowCount * columnCount)
      tiles.set(id, {
        image: atlasImage,
        x: (id % columnCount) * tileSize,
        y: Math.floor(id / columnCount) * tileSize,
        width: tileSize,
        height: tileSize,
        fullHitBoxTag: colliding.has(id) ? paintedHitBoxTag : undefined,
      });
    return tiles.get(id);
  };
}
