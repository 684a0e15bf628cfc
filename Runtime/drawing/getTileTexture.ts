import { ImageSource, Texture, type TextureSource, TextureStyle } from 'pixi.js';

/** PixiJS has each tiled image repeat in both directions unless it seems to do so already. */
class TileStyle extends TextureStyle {
  override get addressMode() {
    return 'repeat' as const;
  }
  override set addressMode(mode) {
    super.addressMode = mode;
  }
}

const texturesOf = new WeakMap<TextureSource, Map<string, Texture>>();

/**
 * An image for areas that it fills. Its edges must end where it isn't repeated: otherwise, when the camera is between two
 * pixels, they show some of the opposite ones, such as a line of earth over the grass. Others who show the image
 * aren't affected.
 */
export function getTileTexture({ source }: Texture, repeatsX: boolean, repeatsY: boolean): Texture {
  let textures = texturesOf.get(source);
  if (!textures) {
    const made = new Map<string, Texture>();
    source.on('unload', () => {
      for (const texture of made.values()) texture.source.unload();
    });
    texturesOf.set(source, made);
    textures = made;
  }
  const key = `${repeatsX} ${repeatsY}`;
  const texture = textures.get(key) ?? makeTexture(source, repeatsX, repeatsY);
  textures.set(key, texture);
  return texture;
}

function makeTexture(image: TextureSource, repeatsX: boolean, repeatsY: boolean): Texture {
  const { resource, label, scaleMode, autoGenerateMipmaps } = image;
  const source = new ImageSource({ resource, label, autoGenerateMipmaps });
  source.style = new TileStyle({
    scaleMode,
    addressModeU: repeatsX ? 'repeat' : 'clamp-to-edge',
    addressModeV: repeatsY ? 'repeat' : 'clamp-to-edge',
  });
  return new Texture({ source });
}
