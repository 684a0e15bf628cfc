import { ImageSource, Texture, type TextureSourceOptions } from 'pixi.js';
import { isDamagedImage } from './isDamagedImage';
import { drawPixels, makePixelSource } from './pixels';

/** Browsers recognize bitmaps by their first bytes, but not SVG, which is text. */
export const isSvg = (bytes: ArrayBuffer): boolean =>
  /^\s*</.test(new TextDecoder().decode(bytes.slice(0, 100)));

/**
 * `checkSize` is called before the pixels are decoded, and throws to refuse the image. A damaged image is returned as
 * the pixels with what could be read of it, because graphics cards would get nothing.
 *
 * The image isn't decoded yet. Chromium decodes it for the graphics card in any case, whether `decode` ran before or not.
 */
export async function readImage(
  bytes: ArrayBuffer,
  checkSize?: (width: number, height: number) => void,
): Promise<HTMLImageElement | ImageData> {
  const file = isSvg(bytes) ? new Blob([giveSize(bytes)], { type: 'image/svg+xml' }) : new Blob([bytes]);
  const url = URL.createObjectURL(file);
  const image = new Image();
  try {
    await new Promise((resolve, reject) => {
      image.onload = resolve;
      image.onerror = () => reject(new Error('the file is no image that this browser can show'));
      image.src = url;
    });
    checkSize?.(image.naturalWidth, image.naturalHeight);
    if (isDamagedImage(bytes))
      return drawPixels(image.naturalWidth, image.naturalHeight, (context) => context.drawImage(image, 0, 0));
  } finally {
    URL.revokeObjectURL(url);
  }
  return image;
}

/** Firefox draws no SVG without a size on a texture. It gets the one that other browsers choose, by its `viewBox`. */
export function giveSize(bytes: ArrayBuffer): string | ArrayBuffer {
  const svg = new DOMParser().parseFromString(
    new TextDecoder().decode(bytes),
    'image/svg+xml',
  ).documentElement;
  // Percentages aren't one.
  const isSized = ['width', 'height'].some((side) => /[\da-z]\s*$/i.test(svg.getAttribute(side) ?? ''));
  const [, , width = 0, height = 0] = (svg.getAttribute('viewBox') ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  if (isSized || !(width > 0 && height > 0)) return bytes;
  const scale = Math.min(300 / width, 150 / height);
  svg.setAttribute('width', String(width * scale));
  svg.setAttribute('height', String(height * scale));
  return new XMLSerializer().serializeToString(svg);
}

export function makeImageTexture(
  image: HTMLImageElement | ImageData,
  label: string,
  isSmoothed: boolean,
): Texture {
  const options: TextureSourceOptions = {
    scaleMode: isSmoothed ? 'linear' : 'nearest',
    // Mipmaps: large images shimmer when scaled down.
    autoGenerateMipmaps: isSmoothed,
    label,
  };
  const source =
    image instanceof ImageData
      ? makePixelSource(image, options)
      : new ImageSource({ ...options, resource: image });
  return new Texture({ source });
}

/** A checkerboard that nobody overlooks. */
export function makeMissingTexture(): Texture {
  const pixels = drawPixels(32, 32, (context) => {
    for (let cell = 0; cell < 16; cell++) {
      context.fillStyle = (cell + Math.floor(cell / 4)) % 2 ? '#2b2b33' : '#ff3ba7';
      context.fillRect((cell % 4) * 8, Math.floor(cell / 4) * 8, 8, 8);
    }
  });
  return new Texture({ source: makePixelSource(pixels, { scaleMode: 'nearest' }) });
}
