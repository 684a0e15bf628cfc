import type { Project, Resource } from '@core/library';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { isURL } from '@editor/project/resourceUrls';
import { fetchResourceText } from '@editor/resources/fetchResourceFile';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { getEmbeddedResourcesMapping } from '@editor/resources/resourceMetadata';
import {
  registerOnResourceExternallyChangedCallback,
  unregisterOnResourceExternallyChangedCallback,
} from '@editor/resources/resourcesWatcher';
import { delay } from '@foundation/async/delay';
import { t } from '@foundation/i18n';
import { TextureBudget, TexturesFullError } from '@foundation/images/TextureBudget';
import { MaterialCache } from '@runtime/drawing/box/MaterialCache';
import { makeMissingTexture } from '@runtime/drawing/imageTextures';
import { drawPixels, makePixelSource } from '@runtime/drawing/pixels';
import { basename, dirname, resolve } from 'pathe';
import { Texture } from 'pixi.js';
import { ObjectsRenderingService } from '../../ObjectsRenderingService';
import { bitmapFontReader, fontReader, makeModelReader, makeVideoReader, readTexture } from './fileReaders';
import { type Entry, type FileReader, ResourceCache } from './ResourceCache';
import { makeSpineReader } from './spineReader';

let invalidTexture: Texture | undefined;
export const getInvalidTexture = (): Texture => (invalidTexture ??= makeMissingTexture());

let loadingTexture: Texture | undefined;
export function getLoadingTexture(): Texture {
  if (loadingTexture) return loadingTexture;
  const pixels = drawPixels(32, 32, (context) => {
    context.fillStyle = '#d7d7d733';
    context.fillRect(0, 0, 32, 32);
  });
  loadingTexture = new Texture({ source: makePixelSource(pixels) });
  return loadingTexture;
}

export const getTextureOf = (entry: Pick<Entry<Texture>, 'value' | 'error'> | null): Texture =>
  entry?.value ?? (entry && !entry.error ? getLoadingTexture() : getInvalidTexture());

export const jsonKinds = ['json', 'tilemap', 'tileset'];

/** In milliseconds: by then, a canvas has followed a change. */
const longestUpdate = 500;

/** Everything that was loaded for one project. */
export class ProjectFiles {
  readonly caches: ResourceCache<unknown>[] = [];
  /** Why a JSON file couldn't be read, by its path. Kept until `reload`: what needs the file may lack it as long. */
  readonly jsonErrors = new Map<string, Error>();
  readonly materials = new MaterialCache({ get: (name) => getTextureOf(this.images.get(name)) });
  readonly images: ResourceCache<Texture>;
  readonly videos;
  readonly models;
  readonly fonts;
  readonly bitmapFonts;
  readonly skeletons;
  private readonly stopListening: () => void;
  private readonly textures = new TextureBudget();
  private freeing: Promise<boolean> | null = null;

  constructor(
    private readonly project: Project,
    private readonly onChanged: () => void,
  ) {
    const addCache = <Value>(reader: FileReader<Value>) => {
      const cache = new ResourceCache(project, reader, onChanged);
      this.caches.push(cache);
      return cache;
    };
    this.images = addCache<Texture>({
      kind: 'image',
      read: (url, resource) => {
        const read = async () => {
          let reserved = 0;
          const reserve = (pixels: number) => {
            this.textures.reserve(pixels);
            reserved = pixels;
          };
          try {
            return await readTexture(url, resource.name, resource.isSmooth(), reserve);
          } catch (error) {
            this.textures.release(reserved);
            throw error;
          }
        };
        return read().catch(async (error) => {
          if (error instanceof TexturesFullError && (await this.freeImagesOfClosedScenes())) return read();
          throw error;
        });
      },
      // Unloaded from the graphics card, not destroyed: a sprite that still shows it must not break the canvas.
      free: ({ source }) => {
        this.materials.forget(source);
        source.unload();
        this.textures.release(source.pixelWidth * source.pixelHeight);
      },
    });
    this.videos = addCache(makeVideoReader(this.textures));
    this.models = addCache(makeModelReader(this.textures));
    this.fonts = addCache(fontReader);
    this.bitmapFonts = addCache(bitmapFontReader);
    this.skeletons = addCache(makeSpineReader(project, this.images));

    const watcherId = registerOnResourceExternallyChangedCallback(({ identifier }) => {
      void this.follow(this.findResourcesOfFile(identifier));
    });
    const unsubscribe = subscribeToEdits(({ target }) => {
      if (target.kind !== 'resources' || target.place.project !== project) return;
      for (const cache of this.caches) cache.freeDeleted();
      void this.follow(target.resourceNames ?? []);
    });
    // The connection or the server may be back.
    const retry = () => {
      const failed = this.caches.flatMap((cache) => cache.getNamesOfFailedDownloads());
      if (failed.length > 0) void this.follow(failed);
      void this.retryJson();
    };
    for (const type of ['online', 'focus']) addEventListener(type, retry);
    this.stopListening = () => {
      unregisterOnResourceExternallyChangedCallback(watcherId);
      unsubscribe();
      for (const type of ['online', 'focus']) removeEventListener(type, retry);
    };
  }

  /** Not cached: each call fetches the file. */
  async readJson(file: string): Promise<unknown> {
    try {
      const url = ResourcesLoader.getFullUrl(this.project, file, { isResourceForCanvas: true });
      return JSON.parse(await fetchResourceText(url));
    } catch (cause) {
      const error =
        cause instanceof SyntaxError
          ? new Error(t('the file is not valid JSON'), { cause })
          : (cause as Error);
      this.jsonErrors.set(file, error);
      this.onChanged();
      throw error;
    }
  }

  /** All that is made of JSON is loaded again then: only once, and only if a file that had failed is there now. */
  private async retryJson(): Promise<void> {
    const failed = this.project
      .getResourcesManager()
      .resources.flatMap(({ name, file }) =>
        this.jsonErrors.has(file) && isURL(file) ? [{ name, file }] : [],
      );
    const readings = await Promise.allSettled(failed.map(({ file }) => this.readJson(file)));
    const names = failed.flatMap(({ name }, index) => (readings[index]!.status === 'fulfilled' ? name : []));
    if (names.length > 0) await this.follow(names);
  }

  /** @param reloaded what led here: atlases from outside may name each other */
  async reload(name: string, reloaded = new Set<string>()): Promise<void> {
    const isEmbedder = reloaded.size > 0;
    reloaded.add(name);
    await Promise.all(this.caches.map((cache) => cache.reload(name, isEmbedder)));
    if (!this.project.isAlive) return;
    const { kind, file } = this.project.getResourcesManager().getResource(name);
    // JSON isn't cached here, but by the extensions that make something of it.
    if (jsonKinds.includes(kind)) {
      this.jsonErrors.delete(file);
      for (const clear of ObjectsRenderingService.renderersCacheClearingMethods) clear(this.project);
    }
    const embedders = this.project
      .getResourcesManager()
      .resources.filter(
        (resource) =>
          ['atlas', 'spine'].includes(resource.kind) &&
          !reloaded.has(resource.name) &&
          Object.values(getEmbeddedResourcesMapping(resource) ?? {}).includes(name),
      );
    await Promise.all(embedders.map((embedder) => this.reload(embedder.name, reloaded)));
  }

  /** Resolves with whether there were any. */
  private freeImagesOfClosedScenes(): Promise<boolean> {
    const free = async () => {
      this.images.forgetUses();
      // Each canvas then asks again for all that it draws.
      this.onChanged();
      await delay(longestUpdate);
      return this.images.freeUnused();
    };
    this.freeing ??= free().finally(() => {
      this.freeing = null;
    });
    return this.freeing;
  }

  private async follow(resourceNames: readonly string[]): Promise<void> {
    await Promise.all(resourceNames.map((name) => this.reload(name)));
    // Reported even without a name: a resource that was missing may be there now.
    this.onChanged();
  }

  /** @param identifier the file's path from the project's folder, or its URL */
  private findResourcesOfFile(identifier: string): string[] {
    const folder = dirname(this.project.getProjectFile());
    const changedPath = resolve(folder, identifier);
    const fileName = basename(changedPath);
    // Resolving paths is slow: hundreds of files may change at once, and a project can have thousands.
    const isChangedFile = (from: string, file: string) =>
      file.endsWith(fileName) && resolve(from, file) === changedPath;
    const isChanged = ({ name, file }: Resource) =>
      isChangedFile(folder, file) ||
      this.models
        .peek(name)
        ?.value?.companionFiles.some((companion) => isChangedFile(dirname(resolve(folder, file)), companion));
    return this.project
      .getResourcesManager()
      .resources.filter(isChanged)
      .map(({ name }) => name);
  }

  clear(): void {
    this.stopListening();
    for (const cache of this.caches) cache.clear();
    for (const placeholder of [invalidTexture, loadingTexture])
      if (placeholder) this.materials.forget(placeholder.source);
  }
}
