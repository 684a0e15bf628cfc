import { ImageSource, type TextureSource, type TextureSourceOptions } from 'pixi.js';

/**
 * What shaders add to a position before they round it down to a whole pixel. Half pixels are common: the middle of a picture
 * with an odd width is on one. With 0.5, the inaccuracy of the GPU would round its sides differently, so that it trembles and
 * its pixels are doubled.
 */
export const roundingOffset = 0.53;

/**
 * Draws what a texture is made of. No texture keeps the canvas itself: after a reset of the graphics card, for instance
 * by an update of its driver, textures are uploaded again, and canvases have lost what was drawn on them.
 */
export function drawPixels(
  width: number,
  height: number,
  draw: (context: CanvasRenderingContext2D) => void,
): ImageData {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  draw(context);
  return context.getImageData(0, 0, canvas.width, canvas.height);
}

/** PixiJS uploads pixels as it does images, though its types don't say so. */
export const makePixelSource = (pixels: ImageData, options: TextureSourceOptions = {}): ImageSource =>
  new ImageSource({ ...options, resource: pixels as never });

/** What a texture was made of, as something that canvases draw. */
export function getDrawable({ resource }: TextureSource): CanvasImageSource {
  if (!(resource instanceof ImageData)) return resource;
  const canvas = Object.assign(document.createElement('canvas'), {
    width: resource.width,
    height: resource.height,
  });
  canvas.getContext('2d', { willReadFrequently: true })!.putImageData(resource, 0, 0);
  return canvas;
}
