/** Finds the files that a tile map, a skeleton or an atlas refers to. */
import { optionalRequire } from '@foundation/optionalRequire';

export interface EmbeddedResource {
  resourceKind: string;
  /** As it is written in the file that refers to it. */
  relPath: string;
  fullPath: string;
  /** The files that it refers to in turn. */
  embeddedResources: EmbeddedResource[];
}

type Reference = Pick<EmbeddedResource, 'resourceKind' | 'relPath'>;

const readText = (file: string) => optionalRequire('fs')!.promises.readText(file);

/** A map comes from anywhere: it must not get other files of the computer copied into the game. */
const asImages = (paths: unknown[]): Reference[] =>
  [...new Set(paths)]
    .filter((relPath) => typeof relPath === 'string')
    .filter((relPath) => /\.(png|jpe?g|webp|gif|bmp)$/i.test(relPath))
    .map((relPath) => ({ resourceKind: 'image', relPath }));

async function findLDtkEmbeddedResources(file: string): Promise<Reference[]> {
  const text = await readText(file);
  try {
    const map = JSON.parse(text);
    // The file of a single level has the same header, but no definitions.
    if (map?.__header__?.app !== 'LDtk' || !map.defs) return [];
    const levelFiles: Reference[] = map.levels
      .map((level: { externalRelPath?: unknown }) => level.externalRelPath)
      .filter((relPath: unknown) => typeof relPath === 'string' && relPath.endsWith('.ldtkl'))
      .map((relPath: string) => ({ resourceKind: 'json', relPath }));
    return asImages([
      ...map.defs.tilesets.map((tileset: { relPath?: unknown }) => tileset.relPath),
      ...map.levels.map((level: { bgRelPath?: unknown }) => level.bgRelPath),
    ]).concat(levelFiles);
  } catch {
    console.error(
      `Unable to read properly the data from file ${file} for use as a tilemap - ignoring any potentially embedded resources.`,
    );
    return [];
  }
}

async function findSpineEmbeddedResources(file: string): Promise<Reference[]> {
  const { dir, name } = optionalRequire('path')!.parse(file);
  // Variants of a skeleton share an atlas: "hero-pro.json" comes with "hero.atlas".
  for (const relPath of [`${name}.atlas`, `${name.replace(/-[^-]+$/, '')}.atlas`])
    if (await optionalRequire('fs')!.promises.exists(`${dir}/${relPath}`))
      return [{ resourceKind: 'atlas', relPath }];
  console.error(`Could not find an atlas file for Spine file ${file}.`);
  return [];
}

async function findAtlasEmbeddedResources(file: string): Promise<Reference[]> {
  try {
    return asImages((await readText(file)).split(/\r?\n/));
  } catch (error) {
    console.error(`Unable to read Spine Atlas file at path ${file}:`, error);
    return [];
  }
}

const embeddedResourcesFinders: Record<string, (file: string) => Promise<Reference[]>> = {
  tilemap: findLDtkEmbeddedResources,
  json: findLDtkEmbeddedResources,
  spine: findSpineEmbeddedResources,
  atlas: findAtlasEmbeddedResources,
};

export async function findEmbeddedResources(resourceKind: string, file: string): Promise<EmbeddedResource[]> {
  const { resolve, dirname } = optionalRequire('path')!;
  const references = (await embeddedResourcesFinders[resourceKind]?.(file)) ?? [];
  return Promise.all(
    references.map(async (reference) => {
      const fullPath = resolve(dirname(file), reference.relPath);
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
}
