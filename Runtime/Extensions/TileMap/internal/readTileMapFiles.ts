import type { EditableTileMap } from './EditableTileMap';
import { findLDtkLevel, type LDtkLevel, type LDtkProject, readLDtkLevel } from './readLDtkLevel';
import { type Inflate, readTiledMap } from './readTiledMap';
import type { TiledMap, TiledTileset } from './tiledFormat';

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

/**
 * Reads a map made with Tiled or LDtk, and throws when it can't. Yields the name of each resource that it needs and
 * takes its JSON back: a game has those at hand, the editor has to fetch them.
 */
export function* readTileMapFiles(
  { tilemapJsonFile, tilesetJsonFile, levelIndex }: TileMapFiles,
  embedded: EmbeddedResources,
  inflate: Inflate,
): Generator<string, EditableTileMap, unknown> {
  const descriptor = identify(yield tilemapJsonFile);
  if (!descriptor) throw new Error(`"${tilemapJsonFile}" is not a map made with Tiled or LDtk.`);
  const getResourceName = (path: string) => embedded[path] ?? path;

  if (descriptor.kind === 'ldtk') {
    const level = findLDtkLevel(descriptor.data, levelIndex);
    const path = level.externalRelPath;
    return readLDtkLevel(descriptor.data, path ? ((yield getResourceName(path)) as LDtkLevel) : level);
  }

  const tilesets = [...descriptor.data.tilesets];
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
    if (name) tilesets[index] = { ...((yield name) as TiledTileset), firstgid };
  }
  return readTiledMap({ ...descriptor.data, tilesets }, inflate);
}

/** The resource that stands for an image of a map. */
export const getImageResourceName = (
  map: EditableTileMap,
  image: string,
  atlasImage: string,
  embedded: EmbeddedResources,
): string => (atlasImage && image === map.atlasImage ? atlasImage : (embedded[image] ?? image));
