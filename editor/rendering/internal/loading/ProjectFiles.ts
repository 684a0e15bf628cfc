import type { Project } from '@core/library';
import { MaterialCache } from '@runtime/drawing/box/MaterialCache';
import { makeMissingTexture } from '@runtime/drawing/imageTextures';
import { ImageSource, Texture } from 'pixi.js';
import { bitmapFontReader, fontReader, modelReader, readTexture, videoReader } from './fileReaders';
import { type Entry, type FileReader, ResourceCache } from './ResourceCache';

let invalidTexture: Texture | undefined;
export const getInvalidTexture = (): Texture => (invalidTexture ??= makeMissingTexture());

let loadingTexture: Texture | undefined;
export function getLoadingTexture(): Texture {
  if (loadingTexture) return loadingTexture;
  const canvas = Object.assign(document.createElement('canvas'), { width: 32, height: 32 });
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#d7d7d733';
  context.fillRect(0, 0, canvas.width, canvas.height);
  loadingTexture = new Texture({ source: new ImageSource({ resource: canvas }) });
  return loadingTexture;
}

export const getTextureOf = (entry: Pick<Entry<Texture>, 'value' | 'error'> | null): Texture =>
  entry?.value ?? (entry && !entry.error ? getLoadingTexture() : getInvalidTexture());

/** Everything that was loaded for one project. */
export class ProjectFiles {
  readonly caches: ResourceCache<unknown>[] = [];
  readonly materials = new MaterialCache({ get: (name) => getTextureOf(this.images.get(name)) });
  readonly images: ResourceCache<Texture>;
  readonly videos;
  readonly models;
  readonly fonts;
  readonly bitmapFonts;

  constructor(project: Project, onSettled: () => void) {
    const addCache = <Value>(reader: FileReader<Value>) => {
      const cache = new ResourceCache(project, reader, onSettled);
      this.caches.push(cache);
      return cache;
    };
    this.images = addCache<Texture>({
      kind: 'image',
      read: (url, resource) => readTexture(url, resource.name, resource.isSmooth()),
      // Unloaded from the graphics card, not destroyed: a sprite that still shows it must not break the canvas.
      free: ({ source }) => {
        this.materials.forget(source);
        source.unload();
      },
    });
    this.videos = addCache(videoReader);
    this.models = addCache(modelReader);
    this.fonts = addCache(fontReader);
    this.bitmapFonts = addCache(bitmapFontReader);
  }

  clear(): void {
    for (const cache of this.caches) cache.clear();
    for (const placeholder of [invalidTexture, loadingTexture])
      if (placeholder) this.materials.forget(placeholder.source);
  }
}
