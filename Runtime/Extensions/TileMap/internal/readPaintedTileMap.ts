import { EditableTileMap, type TileDefinition } from './EditableTileMap';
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
  const map = new EditableTileMap({
    // The object's size counts, not the one that the map was painted with.
    tileWidth: tileSet.tileSize,
    tileHeight: tileSet.tileSize,
    columns: 1,
    rows: 1,
    layers: [new TileLayer({ id: 0 }, 1, 1)],
    findTile: makeTileFinder(tileSet),
  });
  map.loadTiles({ ...map.toJSObject(), ...JSON.parse(text || '{}') });
  return map;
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
