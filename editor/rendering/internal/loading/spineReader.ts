/*
 * Loads Spine skeletons and makes display objects from them. The reader follows the skeleton's
 * metadata to its atlas and the atlas's metadata to its images, gives each atlas page a texture,
 * and only then fetches and parses the skeleton against that atlas. The textures come from the
 * image cache, which still owns them. Broken links between these resources reject with a
 * `SpineError`, whose `reason` tells the cases apart without reading the message. `makeSpine` then
 * turns loaded skeleton data into something to put on a stage.
 */
import type { Project, Resource } from '@core/library';
import { fetchResourceFile, fetchResourceText } from '@editor/resources/fetchResourceFile';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { getEmbeddedResourcesMapping } from '@editor/resources/resourceMetadata';
import type { SkeletonData, Spine } from '@esotericsoftware/spine-pixi-v8';
import { t } from '@foundation/i18n';
import { readSkeleton } from '@runtime/drawing/readSkeleton';
import type { Texture } from 'pixi.js';
import type { FileReader, ResourceCache } from './ResourceCache';

export type SpineErrorReason =
  | 'invalid-spine-resource'
  | 'missing-texture-atlas-name'
  | 'spine-resource-loading-error'
  | 'invalid-atlas-resource'
  | 'missing-texture-resources'
  | 'atlas-resource-loading-error';

export class SpineError extends Error {
  constructor(
    readonly reason: SpineErrorReason,
    message: string,
    cause?: unknown,
  ) {
    super(message, { cause });
  }
}

/** Only projects with skeletons load the Spine runtime: who uses it needs a Spine licence. */
const loadSpineRuntime = () => import('@esotericsoftware/spine-pixi-v8');

async function readAtlas(project: Project, images: ResourceCache<Texture>, skeleton: Resource) {
  // Only the first mapped name counts, as a skeleton has one atlas. Without a mapping, `name` is
  // undefined and the check below rejects.
  const [name] = Object.values(getEmbeddedResourcesMapping(skeleton) ?? {});
  if (typeof name !== 'string') throw new SpineError('missing-texture-atlas-name', t('it has no atlas'));
  const resource = project.getResourcesManager().findResource(name);
  if (resource?.kind !== 'atlas')
    throw new SpineError('invalid-atlas-resource', t('the project has no atlas called "{name}"', { name }));
  // Maps page names to resource names: with `{ 'hero.png': 'Hero' }`, the page "hero.png" gets the
  // image resource "Hero".
  const imageNames = getEmbeddedResourcesMapping(resource) ?? {};
  if (Object.keys(imageNames).length === 0)
    throw new SpineError('missing-texture-resources', t('its atlas has no images'));

  // Comes after the checks, so a skeleton without a usable atlas doesn't load the runtime.
  const { SpineTexture, TextureAtlas } = await loadSpineRuntime();
  try {
    const url = ResourcesLoader.getFullUrl(project, resource.file, { isResourceForCanvas: true });
    const atlas = new TextureAtlas(await fetchResourceText(url));
    for (const page of atlas.pages) {
      // `get` starts the load if needed and marks the image as used. `settled` never rejects, so a
      // failed image shows up as an entry without a value.
      const image = await images.get(String(imageNames[page.name]))?.settled;
      if (!image) throw new Error(t('the image "{name}" is missing', { name: page.name }));
      if (!image.value)
        throw new Error(
          t('the image "{name}" can\'t be loaded: {reason}', {
            name: page.name,
            reason: image.error?.message,
          }),
        );
      // Such images are stored with their alpha already multiplied in.
      if (page.pma) image.value.source.alphaMode = 'premultiplied-alpha';
      page.setTexture(SpineTexture.from(image.value.source));
    }
    return atlas;
  } catch (error) {
    // Errors from the loop above pass through here as well, and get the atlas in front: in its
    // atlas "Hero", the image "hero.png" is missing.
    const message = t('in its atlas "{name}", {reason}', { name, reason: (error as Error).message });
    throw new SpineError('atlas-resource-loading-error', message, error);
  }
}

export const makeSpineReader = (
  project: Project,
  images: ResourceCache<Texture>,
): FileReader<SkeletonData> => ({
  kind: 'spine',
  async read(url, resource) {
    const atlas = await readAtlas(project, images, resource);
    // Outside the `try`, so a failed download keeps its own message and isn't blamed on the atlas
    // or the Spine version.
    const bytes = new Uint8Array(await fetchResourceFile(url));
    try {
      return readSkeleton(await loadSpineRuntime(), atlas, bytes);
    } catch (error) {
      const message = t("it doesn't match its atlas, or wasn't exported from Spine 4.2");
      throw new SpineError('spine-resource-loading-error', message, error);
    }
  },
});

export async function makeSpine(skeletonData: SkeletonData): Promise<Spine> {
  const { Spine, SpinePipe } = await loadSpineRuntime();
  // Without `autoUpdate`, the animation stands still until the caller updates it.
  const spine = new Spine({ skeletonData, autoUpdate: false });
  // A PixiJS renderer only has the pipes that were known when it was created, which is before the runtime is loaded.
  spine.onRender = (renderer) => {
    // Runs at each render, but a renderer gets the pipe only once.
    (renderer.renderPipes as { spine?: unknown }).spine ??= new SpinePipe(renderer);
  };
  return spine;
}
