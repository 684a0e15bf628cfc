/*
 * Keeps the bytes of loaded skeleton files and turns them into skeleton data on request. The
 * registered loader only fills and empties the map of files. getSkeletonData looks up an entry
 * there and has it read together with its atlas and images, which come from the game. The result
 * stays with the entry, even a failed one, and is used again until the atlas text or one of the
 * images is a different one.
 */
import type { SkeletonData, TextureAtlas } from '@esotericsoftware/spine-core';
import { readSkeleton } from '@runtime/drawing/readSkeleton';
import { loadFile, type RuntimeGame, registerResourceLoader, reportError } from '@runtime/engine';
import type { PixiGameRenderer } from '@runtime/pixi';
import type { Texture } from 'pixi.js';
import { spineRuntime } from '../spine-runtime/spine-runtime';

/** A skeleton is read when it is first shown: only then are its atlas and its images surely loaded. */
interface SkeletonFile {
  readonly bytes: ArrayBuffer;
  /** With what it was read from: the text of its atlas, and its images by their names. */
  read?: { data: SkeletonData | null; atlasText: string | undefined; images: Map<string, Texture> };
}

const files = new Map<string, SkeletonFile>();

registerResourceLoader('spine', {
  async load({ name }, url) {
    // A fresh entry replaces the old one, so a file loaded again is also read again.
    files.set(name, { bytes: await loadFile(url, 'arraybuffer') });
  },
  unload({ name }) {
    files.delete(name);
  },
});

function findAtlas({ resources }: RuntimeGame, skeletonName: string) {
  // Only the first embedded resource counts, and it is taken to be the atlas.
  const [name = ''] = Object.values(resources.getEmbeddedResources(skeletonName));
  return { name, text: resources.texts.get(name) };
}

function readAtlas(
  { resources, renderer }: RuntimeGame,
  { name: atlasName, text }: ReturnType<typeof findAtlas>,
  usedImages: Map<string, Texture>,
): TextureAtlas {
  if (text === undefined) throw new Error('Its atlas is missing.');
  const imageNames = resources.getEmbeddedResources(atlasName);
  const atlas = new spineRuntime.TextureAtlas(text);
  const { images } = renderer as PixiGameRenderer;
  for (const page of atlas.pages) {
    // The atlas names its pages by file; the mapping turns that into a resource name, and a page
    // without an entry keeps its own.
    const name = imageNames[page.name] ?? page.name;
    const texture = images.get(name);
    // Recorded before the check below, so that a missing image is remembered too and its later
    // arrival leads to a new reading.
    usedImages.set(name, texture);
    // A lookup that finds nothing gives the same texture as an empty name does, which is how a
    // missing image is recognised.
    if (texture === images.get('')) throw new Error(`Its image "${page.name}" is missing.`);
    // Such images are stored with their alpha already multiplied in.
    if (page.pma) texture.source.alphaMode = 'premultiplied-alpha';
    page.setTexture(spineRuntime.SpineTexture.from(texture.source));
  }
  return atlas;
}

function read(game: RuntimeGame, name: string, bytes: ArrayBuffer): NonNullable<SkeletonFile['read']> {
  // Filled while the atlas is read, so it holds the images reached so far even when that throws.
  const images = new Map<string, Texture>();
  const atlas = findAtlas(game, name);
  try {
    const data = readSkeleton(spineRuntime, readAtlas(game, atlas, images), new Uint8Array(bytes));
    // Another version is only reported: a skeleton from 4.1 that could be read is still returned.
    if (data.version && !data.version.startsWith('4.2'))
      reportError(
        `The skeleton "${name}" was exported from Spine ${data.version}, so parts of it may be missing or stand still: export it again from Spine 4.2.`,
      );
    return { data, atlasText: atlas.text, images };
  } catch (error) {
    const reason = error instanceof Error ? error.message : error;
    reportError(`The skeleton "${name}" can't be shown (it must be exported from Spine 4.2): ${reason}`);
    // Keeping the failure with its sources means that it is neither tried nor reported again until
    // one of them changes.
    return { data: null, atlasText: atlas.text, images };
  }
}

/** Shared by all who ask for it. Null, after a message, when it can't be read. */
export function getSkeletonData(game: RuntimeGame, name: string): SkeletonData | null {
  const file = files.get(name);
  if (!file || !game.renderer) return null;
  const { images } = game.renderer as PixiGameRenderer;
  const isCurrent =
    file.read?.atlasText === findAtlas(game, name).text &&
    [...(file.read?.images ?? [])].every(([image, texture]) => images.get(image) === texture);
  // Both checks are needed: before the first reading, an entry without an atlas text would already
  // count as current.
  if (!file.read || !isCurrent) file.read = read(game, name, file.bytes);
  return file.read.data;
}
