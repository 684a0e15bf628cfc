import { ImageSource, type Rectangle, Texture, type TextureSource } from 'pixi.js';

/** The padding, in pixels, that extends an edge that doesn't repeat. */
export const tileBorder = 4;

const tilesOf = new WeakMap<TextureSource, Map<string, Texture>>();

/**
 * Copies a region of an image into its own texture, which repeats without seams: a region of a larger texture would
 * bleed. Panels that show the same region share it.
 */
export function cutTile(
  source: TextureSource,
  part: Rectangle,
  repeatsX: boolean,
  repeatsY: boolean,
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
  const key = [part.x, part.y, part.width, part.height, repeatsX, repeatsY].join();
  const known = tiles.get(key);
  if (known) return known;
  const canvas = drawPart(source.resource, part, repeatsX ? 0 : tileBorder, repeatsY ? 0 : tileBorder);
  // The canvas could lose them, together with the graphics.
  const pixels = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
  const { scaleMode, autoGenerateMipmaps } = source;
  const tile = new Texture({
    source: new ImageSource({ resource: pixels as never, scaleMode, autoGenerateMipmaps }),
  });
  tiles.set(key, tile);
  return tile;
}

function drawPart(
  image: CanvasImageSource,
  part: Rectangle,
  borderX: number,
  borderY: number,
): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = part.width + 2 * borderX;
  canvas.height = part.height + 2 * borderY;
  const context = canvas.getContext('2d')!;
  context.drawImage(
    image,
    part.x,
    part.y,
    part.width,
    part.height,
    borderX,
    borderY,
    part.width,
    part.height,
  );
  // Extrudes the outermost pixels into the padding.
  for (let step = 0; step < borderX; step++) {
    context.drawImage(canvas, borderX, 0, 1, canvas.height, step, 0, 1, canvas.height);
    const last = borderX + part.width - 1;
    context.drawImage(canvas, last, 0, 1, canvas.height, last + 1 + step, 0, 1, canvas.height);
  }
  for (let step = 0; step < borderY; step++) {
    context.drawImage(canvas, 0, borderY, canvas.width, 1, 0, step, canvas.width, 1);
    const last = borderY + part.height - 1;
    context.drawImage(canvas, 0, last, canvas.width, 1, 0, last + 1 + step, canvas.width, 1);
  }
  return canvas;
}
