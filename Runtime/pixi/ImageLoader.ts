import type { ResourceData } from '@core/tables/savedFormat';
import type { Texture, TextureSource } from 'pixi.js';
import { makeImageTexture, makeMissingTexture, readImage } from '../drawing/imageTextures';
import { loadFile, type ResourceLoader, reportError } from '../engine';

/** The images of a game, as textures. */
export class ImageLoader implements ResourceLoader {
  private readonly textures = new Map<string, Texture>();
  /** The old images of files that were changed: the game is drawn with them until the new ones have loaded. */
  private readonly outdated = new Map<string, Texture>();
  private readonly missing = makeMissingTexture();
  /** Frees what else was made from an image. */
  onUnload: (source: TextureSource) => void = () => {};

  constructor(
    private readonly isResource: (name: string) => boolean,
    private readonly getLargestSide: () => number,
  ) {}

  async load(resource: ResourceData, url: string): Promise<void> {
    try {
      this.textures.set(resource.name, await this.read(resource, url));
    } finally {
      const outdated = this.outdated.get(resource.name);
      this.outdated.delete(resource.name);
      if (outdated) this.free(outdated, true);
    }
  }
  private async read(resource: ResourceData, url: string): Promise<Texture> {
    const image = await readImage(await loadFile(url, 'arraybuffer'), (width, height) => {
      // The texture would be black, without a word why.
      const largest = this.getLargestSide();
      if (largest && Math.max(width, height) > largest)
        throw new Error(
          `the image has ${width} × ${height} pixels, and this device takes ${largest} on each side`,
        );
    });
    if (image instanceof ImageData)
      reportError(`The image "${resource.name}" is damaged: some of it, or all, may be missing.`);
    // Some browsers then spare the first frame the work. It fails when the browser decodes too much at once.
    else await image.decode().catch(() => {});
    return makeImageTexture(image, resource.name, resource.smoothed ?? true);
  }
  unload({ name }: ResourceData, isShown = false): void {
    const texture = this.textures.get(name);
    if (!texture) return;
    this.textures.delete(name);
    if (isShown && this.isResource(name)) this.outdated.set(name, texture);
    else this.free(texture, isShown);
  }
  private free(texture: Texture, isShown: boolean): void {
    this.onUnload(texture.source);
    if (isShown) texture.source.unload();
    else texture.destroy(true);
  }

  /** A conspicuous placeholder for a missing image. */
  get(name: string): Texture {
    const texture = this.textures.get(name) ?? this.outdated.get(name);
    if (!texture && name && !this.isResource(name)) reportError(`There is no image "${name}" in the game.`);
    return texture ?? this.missing;
  }
  getSize(name: string): { width: number; height: number } {
    return this.get(name);
  }
  isLoaded(name: string): boolean {
    return this.textures.has(name) || this.outdated.has(name);
  }
}
