import { drawPixels, getDrawable, makePixelSource } from '@runtime/drawing/pixels';
import type { TextureSource } from 'pixi.js';

const copies = new WeakMap<TextureSource, Map<number, TextureSource>>();

/** In all copies, which take 400 MB then: a small map can name many colors for one large image. */
const mostPixels = 100_000_000;
let copiedPixels = 0;
const forgotten = new FinalizationRegistry((pixels: number) => {
  copiedPixels -= pixels;
});

/** Returns an image in which the pixels of a color are transparent. It lives as long as the given one. */
export function removeColor(source: TextureSource, color: number): TextureSource {
  const ofSource = copies.get(source) ?? new Map<number, TextureSource>();
  copies.set(source, ofSource);
  const known = ofSource.get(color);
  if (known) return known;
  const pixels = source.pixelWidth * source.pixelHeight;
  if (copiedPixels + pixels > mostPixels) return source;

  const { pixelWidth, pixelHeight, scaleMode, autoGenerateMipmaps } = source;
  const image = drawPixels(pixelWidth, pixelHeight, (context) =>
    context.drawImage(getDrawable(source), 0, 0),
  );
  const { data } = image;
  for (let at = 0; at < data.length; at += 4)
    if (((data[at]! << 16) | (data[at + 1]! << 8) | data[at + 2]!) === color) data.fill(0, at, at + 4);
  const copy = makePixelSource(image, { scaleMode, autoGenerateMipmaps });
  ofSource.set(color, copy);
  copiedPixels += pixels;
  forgotten.register(source, pixels, copy);
  // The images of a scene that was left are unloaded long before the memory is cleaned up.
  source.once('unload', () => {
    ofSource.delete(color);
    copy.unload();
    if (forgotten.unregister(copy)) copiedPixels -= pixels;
  });
  return copy;
}
