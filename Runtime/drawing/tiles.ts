import {
  ImageSource,
  type Rectangle,
  Texture,
  type TextureSource,
  TextureStyle,
  type TilingSprite,
} from 'pixi.js';
import { drawPixels, getDrawable, makePixelSource } from './pixels';

/** PixiJS has each tiled image repeat in both directions, unless it seems to do so already. */
class TileStyle extends TextureStyle {
  override get addressMode() {
    return 'repeat' as const;
  }
  override set addressMode(mode) {
    super.addressMode = mode;
  }
}

const tilesOf = new WeakMap<TextureSource, Map<string, Texture>>();

/**
 * An image, or a part of it, for areas that it fills. Where it isn't repeated, its edges end: otherwise, when the camera
 * is between two pixels, they would show some of the opposite ones, such as a line of earth over the grass. A texture of
 * its own spares the others who show the image. It is freed with the image.
 */
export function getTile(
  { source }: Texture,
  repeatsX: boolean,
  repeatsY: boolean,
  part?: Rectangle,
): Texture {
  let tiles = tilesOf.get(source);
  if (!tiles) {
    const made = new Map<string, Texture>();
    source.on('unload', () => {
      for (const tile of made.values()) tile.source.unload();
    });
    tilesOf.set(source, made);
    tiles = made;
  }
  const key = [repeatsX, repeatsY, part?.x, part?.y, part?.width, part?.height].join();
  const tile = tiles.get(key) ?? makeTile(source, repeatsX, repeatsY, part);
  tiles.set(key, tile);
  return tile;
}

function makeTile(image: TextureSource, repeatsX: boolean, repeatsY: boolean, part?: Rectangle): Texture {
  const { resource, label, scaleMode, autoGenerateMipmaps } = image;
  const options = { label, autoGenerateMipmaps };
  const source = part
    ? makePixelSource(cut(image, part), options)
    : new ImageSource({ ...options, resource });
  source.style = new TileStyle({
    scaleMode,
    addressModeU: repeatsX ? 'repeat' : 'clamp-to-edge',
    addressModeV: repeatsY ? 'repeat' : 'clamp-to-edge',
  });
  return new Texture({ source });
}

const cut = (image: TextureSource, { x, y, width, height }: Rectangle): ImageData =>
  drawPixels(Math.ceil(width), Math.ceil(height), (context) =>
    context.drawImage(getDrawable(image), x, y, width, height, 0, 0, width, height),
  );

export interface Tiling {
  width: number;
  height: number;
  /** How far the image is shifted. */
  offsetX?: number;
  offsetY?: number;
  imageScale?: number;
}

/** Fills a view of the given size with copies of an image. */
export function layTiles(
  view: TilingSprite,
  image: Texture,
  { width, height, offsetX = 0, offsetY = 0, imageScale = 1 }: Tiling,
): void {
  const tileWidth = image.width * imageScale;
  const tileHeight = image.height * imageScale;
  view.texture = getTile(image, offsetX !== 0 || width > tileWidth, offsetY !== 0 || height > tileHeight);
  if (width !== view.width || height !== view.height) view.setSize(width, height);
  // However far a background has scrolled, the GPU calculates with small numbers.
  view.tilePosition.set(-offsetX % tileWidth, -offsetY % tileHeight);
  view.tileScale.set(imageScale);
}
