import { ImageSource, Texture } from 'pixi.js';

/**
 * BMFont's 8-bit atlases are white on black, without transparency. Returns such an atlas as white with its brightness
 * as opacity, and null for any other.
 */
export function makeCoverageTexture({ source }: Texture): Texture | null {
  const canvas = document.createElement('canvas');
  canvas.width = source.pixelWidth;
  canvas.height = source.pixelHeight;
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  context.drawImage(source.resource, 0, 0);
  const image = context.getImageData(0, 0, canvas.width, canvas.height);
  const { data } = image;
  for (let at = 0; at < data.length; at += 4) {
    const gray = data[at]!;
    if (data[at + 3] !== 255 || data[at + 1] !== gray || data[at + 2] !== gray) return null;
    data.fill(255, at, at + 3);
    data[at + 3] = gray;
  }
  context.putImageData(image, 0, 0);
  const { scaleMode, autoGenerateMipmaps } = source;
  return new Texture({ source: new ImageSource({ resource: canvas, scaleMode, autoGenerateMipmaps }) });
}
