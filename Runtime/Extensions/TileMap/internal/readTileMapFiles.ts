import type { EditableTileMap } from './EditableTileMap';
import { findLDtkLevel, type LDtkLevel, type LDtkProject, readLDtkLevel } from './readLDtkLevel';
import { type Inflate, readTiledMap } from './readTiledMap';
import type { TiledMap, TiledTile, TiledTileset } from './tiledFormat';

export type TileMapDescriptor = { kind: 'tiled'; data: TiledMap } | { kind: 'ldtk'; data: LDtkProject };

/** Which map an object shows. */
export interface TileMapFiles {
  readonly tilemapJsonFile: string;
  readonly tilesetJsonFile: string;
  readonly levelIndex: number;
}

/** Resource names, by the paths under which a map refers to other files. */
export type EmbeddedResources = Readonly<Record<string, string>>;

export function identify(data: unknown): TileMapDescriptor | null {
  if (typeof data !== 'object' || data === null) return null;
  if ('layers' in data && 'tilesets' in data) return { kind: 'tiled', data: data as TiledMap };
  return 'defs' in data ? { kind: 'ldtk', data: data as LDtkProject } : null;
}

/** An image that the file of a tileset names becomes the resource that stands for it. */
function nameImages(
  { image, tiles, ...tileset }: TiledMap['tilesets'][number],
  embedded: EmbeddedResources,
): TiledMap['tilesets'][number] {
  const getName = (path: string | undefined) => path && (embedded[path] ?? path);
  // Tiled 1.0 wrote an object, by the ids of the tiles.
  const details = Array.isArray(tiles)
    ? tiles
    : Object.entries<TiledTile>(tiles ?? {}).map(([id, tile]) => ({ ...tile, id: Number(id) }));
  return {
    ...tileset,
    image: getName(image),
    tiles: details.map((tile) => (tile.image ? { ...tile, image: getName(tile.image) } : tile)),
  };
}

/**
 * Reads a map made with Tiled or LDtk, and throws when it can't. Yields the name of each resource that it needs and
 * takes its JSON back: a game has those at hand, the editor has to fetch them. The images of its tiles are resources.
 */
export function* readTileMapFiles(
  { tilemapJsonFile, tilesetJsonFile, levelIndex }: TileMapFiles,
  getEmbeddedResources: (resourceName: string) => EmbeddedResources,
  inflate: Inflate,
): Generator<string, EditableTileMap, unknown> {
  const descriptor = identify(yield tilemapJsonFile);
  if (!descriptor) throw new Error(`"${tilemapJsonFile}" is not a map made with Tiled or LDtk.`);
  const embedded = getEmbeddedResources(tilemapJsonFile);
  const getResourceName = (path: string) => embedded[path] ?? path;

  if (descriptor.kind === 'ldtk') {
    const level = findLDtkLevel(descriptor.data, levelIndex);
    const path = level.externalRelPath;
    const content = path ? ((yield getResourceName(path)) as LDtkLevel) : level;
    return readLDtkLevel(descriptor.data, content, getResourceName);
  }

  const tilesets = descriptor.data.tilesets.map((tileset) => nameImages(tileset, embedded));
  // The object's tileset file stands for the first one that the map doesn't embed, or else for its first.
  const replaced = tilesetJsonFile
    ? Math.max(
        0,
        tilesets.findIndex(({ source }) => source),
      )
    : -1;
  for (let index = 0; index < Math.max(tilesets.length, replaced + 1); index++) {
    const { source, firstgid } = tilesets[index] ?? {};
    const name = index === replaced ? tilesetJsonFile : source && getResourceName(source);
    if (name && /\.tsx$/i.test(name))
      throw new Error(`Its tileset "${name}" is in XML: embed it in the map.`);
    if (name)
      tilesets[index] = { ...nameImages((yield name) as TiledTileset, getEmbeddedResources(name)), firstgid };
  }
  return readTiledMap({ ...descriptor.data, tilesets }, inflate);
}

/** The atlas image of an object stands for the first image of its map. */
export const getImageResourceName = (map: EditableTileMap, image: string, atlasImage: string): string =>
  atlasImage && image === map.atlasImage ? atlasImage : image;
