/** Finds the files that a tile map, a bitmap font, a skeleton or an atlas refers to. */
import { optionalRequire } from '@foundation/optionalRequire';
import { parse } from 'pathe';

export interface EmbeddedResource {
  resourceKind: string;
  /** As it is written in the file that refers to it. */
  relPath: string;
  fullPath: string;
  /** The files that it refers to in turn. */
  embeddedResources: EmbeddedResource[];
}

export interface Reference extends Pick<EmbeddedResource, 'resourceKind' | 'relPath'> {
  /** The user may have chosen another image for it, so it can be missing. */
  isReplaceable?: boolean;
}

/** Such a file comes from anywhere: it must not get other files of the computer copied into the game. */
const asReferences = (resourceKind: string, extension: RegExp, paths: Iterable<unknown>): Reference[] =>
  [...new Set(paths)].flatMap((relPath) =>
    typeof relPath === 'string' && extension.test(relPath) ? { resourceKind, relPath } : [],
  );
const asImages = (paths: Iterable<unknown>) => asReferences('image', /\.(png|jpe?g|webp|gif|bmp)$/i, paths);
const asReplaceable = (references: readonly Reference[]): Reference[] =>
  references.map((reference) => ({ ...reference, isReplaceable: true }));

interface LDtkLevels {
  levels?: { externalRelPath?: unknown; bgRelPath?: unknown }[];
}
interface TiledTileset {
  source?: unknown;
  image?: unknown;
  /** By id, in files of Tiled 1.0. */
  tiles?: { image?: unknown }[] | Record<string, { image?: unknown }>;
}

const findImagesOfTileset = ({ image, tiles = [] }: TiledTileset): unknown[] => [
  image,
  ...Object.values(tiles).map((tile) => tile.image),
];

function findInMap(text: string): Reference[] {
  const map = JSON.parse(text);
  if (Array.isArray(map?.layers) && Array.isArray(map.tilesets)) {
    const tilesets: TiledTileset[] = map.tilesets;
    return asReplaceable([
      ...asImages(tilesets.flatMap(findImagesOfTileset)),
      ...asReferences(
        'tileset',
        /\.(json|tsj)$/i,
        tilesets.map(({ source }) => source),
      ),
    ]);
  }
  // The file of a single level has the same header, but no definitions.
  if (map?.__header__?.app !== 'LDtk' || !map.defs) return [];
  const levels = [map as LDtkLevels, ...((map.worlds ?? []) as LDtkLevels[])].flatMap(
    (each) => each.levels ?? [],
  );
  return [
    ...asImages([
      ...map.defs.tilesets.map((tileset: { relPath?: unknown }) => tileset.relPath),
      ...levels.map((level) => level.bgRelPath),
    ]),
    ...asReferences(
      'json',
      /\.ldtkl$/,
      levels.map((level) => level.externalRelPath),
    ),
  ];
}

/** Searches each line or tag only once, as a large file could otherwise take minutes. */
const findPagesOfBitmapFont = (text: string): unknown[] =>
  Array.from(
    text.matchAll(/(?:^|[<\n])page\s[^<>\n]*?\bfile=(?:"([^"\n]*)"|([^\s>]+))/g),
    ([, quoted, bare]) => quoted ?? bare,
  );

/** By kind, from the text of a file. They throw when it is damaged. */
const referencesFinders: Record<string, (text: string) => Reference[]> = {
  tilemap: findInMap,
  json: findInMap,
  tileset: (text) => asReplaceable(asImages(findImagesOfTileset(JSON.parse(text)))),
  atlas: (text) => asImages(text.split(/\r?\n/)),
  bitmapFont: (text) => asReplaceable(asImages(findPagesOfBitmapFont(text))),
};

export function findReferences(resourceKind: string, text: string, file: string): Reference[] {
  try {
    return referencesFinders[resourceKind]?.(text) ?? [];
  } catch {
    console.error(
      `Unable to read properly the data from file ${file} for use as a tilemap - ignoring any potentially embedded resources.`,
    );
    return [];
  }
}

/** Variants of a skeleton share an atlas: "hero-pro.json" comes with "hero.atlas". */
export function getPossibleAtlases(skeletonFile: string): Reference[] {
  const { name } = parse(skeletonFile);
  return [name, name.replace(/-[^-]+$/, '')].map((each) => ({
    resourceKind: 'atlas',
    relPath: `${each}.atlas`,
  }));
}

async function findAtlasOfSkeleton(file: string): Promise<Reference[]> {
  for (const atlas of getPossibleAtlases(file))
    if (await optionalRequire('fs')!.promises.exists(`${parse(file).dir}/${atlas.relPath}`)) return [atlas];
  console.error(`Could not find an atlas file for Spine file ${file}.`);
  return [];
}

async function readReferences(resourceKind: string, file: string): Promise<Reference[]> {
  if (resourceKind === 'spine') return findAtlasOfSkeleton(file);
  if (!(resourceKind in referencesFinders)) return [];
  try {
    return findReferences(resourceKind, await optionalRequire('fs')!.promises.readText(file), file);
  } catch (error) {
    // Without the map that the user chose, nothing is added.
    if (resourceKind !== 'atlas') throw error;
    console.error(`Unable to read Spine Atlas file at path ${file}:`, error);
    return [];
  }
}

/** A map can name any JSON file of the computer as its tileset: one that is something else stays out of the game. */
async function isTileset(file: string): Promise<boolean> {
  try {
    const content = JSON.parse(await optionalRequire('fs')!.promises.readText(file));
    return typeof content.tilewidth === 'number' && ('image' in content || 'tiles' in content);
  } catch {
    return false;
  }
}

export async function findEmbeddedResources(resourceKind: string, file: string): Promise<EmbeddedResource[]> {
  const { resolve, dirname } = optionalRequire('path')!;
  const embedded = await Promise.all(
    (await readReferences(resourceKind, file)).map(async ({ isReplaceable, ...reference }) => {
      const fullPath = resolve(dirname(file), reference.relPath);
      if (isReplaceable && !(await optionalRequire('fs')!.promises.exists(fullPath))) return [];
      if (reference.resourceKind === 'tileset' && !(await isTileset(fullPath))) return [];
      return {
        ...reference,
        fullPath,
        // The files of levels refer to no others. One that said so, even to itself, would be read for ever.
        embeddedResources:
          reference.resourceKind === 'json'
            ? []
            : await findEmbeddedResources(reference.resourceKind, fullPath),
      };
    }),
  );
  return embedded.flat();
}
