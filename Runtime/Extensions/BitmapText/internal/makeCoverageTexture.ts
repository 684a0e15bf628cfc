import { drawPixels, getDrawable, makePixelSource } from '@runtime/drawing/pixels';
import { Texture } from 'pixi.js';

/**
 * BMFont's 8-bit atlases are white on black, without transparency. Returns such an atlas as white with its brightness
 * as opacity, and null for any other.
 */
export function makeCoverageTexture({ source }: Texture): Texture | null {
  const { pixelWidth, pixelHeight, scaleMode, autoGenerateMipmaps } = source;
  const image = drawPixels(pixelWidth, pixelHeight, (context) =>
    context.drawImage(getDrawable(source), 0, 0),
  );
  const { data } = image;
  for (let at = 0; at < data.length; at += 4) {
    const gray = data[at]!;
    if (data[at + 3] !== 255 || data[at + 1] !== gray || data[at + 2] !== gray) return null;
    data.fill(255, at, at + 3);
    data[at + 3] = gray;
  }
  return new Texture({ source: makePixelSource(image, { scaleMode, autoGenerateMipmaps }) });
}
