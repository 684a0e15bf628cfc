import { ImageSource, Texture } from 'pixi.js';
import type { ResourceData } from '../data';
import { loadFile, type ResourceLoader, reportError } from '../engine';

/** The images of a game, as textures. */
export class ImageLoader implements ResourceLoader {
  private readonly textures = new Map<string, Texture>();
  private readonly missing = makeMissingTexture();

  constructor(private readonly isResource: (name: string) => boolean) {}

  async load(resource: ResourceData, url: string): Promise<void> {
    const image = await decodeImage(await loadFile(url, 'arraybuffer'));
    const isSmoothed = resource.smoothed ?? true;
    const source = new ImageSource({
      resource: image,
      scaleMode: isSmoothed ? 'linear' : 'nearest',
      // Large pictures that are shown small would shimmer.
      autoGenerateMipmaps: isSmoothed,
      label: resource.name,
    });
    this.textures.set(resource.name, new Texture({ source }));
  }
  unload(resource: ResourceData): void {
    this.textures.get(resource.name)?.destroy(true);
    this.textures.delete(resource.name);
  }

  /** A picture that can't be missed stands for an image that is missing. */
  get(name: string): Texture {
    const texture = this.textures.get(name);
    if (!texture && name && !this.isResource(name)) reportError(`There is no image "${name}" in the game.`);
    return texture ?? this.missing;
  }
  getSize(name: string): { width: number; height: number } {
    return this.get(name);
  }
}

/** Browsers tell pictures by their first bytes, but not drawings, which are texts. */
const isDrawing = (bytes: ArrayBuffer): boolean =>
  /^\s*</.test(new TextDecoder().decode(bytes.slice(0, 100)));

async function decodeImage(bytes: ArrayBuffer): Promise<HTMLImageElement> {
  const url = URL.createObjectURL(new Blob([bytes], { type: isDrawing(bytes) ? 'image/svg+xml' : '' }));
  const image = new Image();
  image.src = url;
  try {
    await image.decode();
  } catch {
    throw new Error('the file is no image that this browser can show');
  } finally {
    URL.revokeObjectURL(url);
  }
  return image;
}

function makeMissingTexture(): Texture {
  const canvas = document.createElement('canvas');
  canvas.width = 32;
  canvas.height = 32;
  const context = canvas.getContext('2d')!;
  for (let cell = 0; cell < 16; cell++) {
    context.fillStyle = (cell + Math.floor(cell / 4)) % 2 ? '#2b2b33' : '#ff3ba7';
    context.fillRect((cell % 4) * 8, Math.floor(cell / 4) * 8, 8, 8);
  }
  return new Texture({ source: new ImageSource({ resource: canvas, scaleMode: 'nearest' }) });
}
