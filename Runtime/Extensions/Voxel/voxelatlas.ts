/*
 * Makes the texture of the blocks, with one layer per name in `tileNames`. The tiles are either
 * painted pixel by pixel, by small functions that give a colour, a brightness and an opacity, or
 * cut from an image. Both ways end in `makeTexture`, which expects RGBA pixels, layer after layer.
 */
import { drawPixels } from '@runtime/drawing/pixels';
import { hash } from '@runtime/engine';
import { DataArrayTexture, LinearMipmapLinearFilter, NearestFilter, SRGBColorSpace } from 'three';
import { type TileName, tileNames, tilesPerRow } from './internal/blocks';

const tileSize = 16;

/** A colour as 0xRRGGBB, its brightness and its opacity. */
type Texel = [color: number, brightness: number, opacity?: number];
type Painter = (x: number, y: number) => Texel;

/**
 * Rounding down lets a painter stretch the specks: with x / 4, four pixels in a row share one.
 * Another salt gives another pattern.
 */
const speck = (x: number, y: number, salt = 0) => hash(Math.floor(y) * 131 + Math.floor(x), salt);
const grain =
  (color: number, amount: number): Painter =>
  (x, y) => [color, 1 + amount * (speck(x, y) + speck(x / 2, y / 2, 1) - 1)];
const grass = grain(0x67a856, 0.12);
const dirt = grain(0x8a5f3f, 0.17);
const masonry =
  (color: number, joint: number, width: number, height: number, shift: number): Painter =>
  (x, y) => {
    const row = Math.floor(y / height);
    // Odd rows are shifted, and the remainder lets the pattern close at the border of the tile.
    // Bricks of 8 with a shift of 4 have joints at x 7 and 15, then at 3 and 11.
    const along = (x + (row % 2) * shift) % tileSize;
    if (y % height === height - 1 || along % width === width - 1) return [joint, 0.95 + 0.1 * speck(x, y)];
    return [color, 0.88 + 0.16 * speck(along / width, row, 2) + 0.08 * speck(x / 3, y)];
  };
/**
 * Holes have opacity 0, and the block material discards them.
 */
const foliage =
  (color: number): Painter =>
  (x, y) => [color, 0.75 + 0.45 * speck(x, y, 3), speck(x, y, 4) < 0.13 ? 0 : 1];
const flower =
  (color: number): Painter =>
  (x, y) => {
    // The four middle pixels are at distance 1 and form the heart; the petals reach to 3.
    const fromHeart = Math.abs(x - 7.5) + Math.abs(y - 6.5);
    if (fromHeart <= 3) return [fromHeart <= 1 ? 0xfff4d0 : color, 1];
    // Two leaves rise from the stem: at y 13 they are at x 6 and 9, at y 11 at x 4 and 11. Clear
    // pixels stay green, so that mipmaps don't get a dark fringe.
    return [
      0x4c8c3c,
      1,
      Number(y > 7 && (x === 7 || x === 8 || (y < 14 && y > 10 && Math.abs(x - 7.5) === 14.5 - y))),
    ];
  };
/** From 0 in the middle of a tile to 7 at its border. */
const ring = (x: number, y: number) => Math.floor(Math.max(Math.abs(x - 7.5), Math.abs(y - 7.5)));

/**
 * Y counts down from the top of the tile, as V does on the sides of a block.
 */
const painters: Record<TileName, Painter> = {
  'grass top': grass,
  'grass side': (x, y) => (y < 3 + 2 * speck(x, 0, 5) ? grass : dirt)(x, y),
  dirt,
  stone: (x, y) => [0x8b8e96, 0.88 + 0.14 * speck(x / 4, y / 2) + 0.06 * speck(x, y)],
  sand: grain(0xe2d3a0, 0.06),
  water: (x, y) => [0x3a7fd0, 0.94 + 0.12 * speck(x / 4, y), 0.72],
  'log side': (x, y) => [0x6e5033, 0.78 + 0.3 * speck(x, y / 6, 6) + 0.06 * speck(x, y)],
  'log top': (x, y) => (ring(x, y) === 7 ? [0x6e5033, 1] : [0xbf9a62, ring(x, y) % 2 ? 0.86 : 1]),
  leaves: foliage(0x4f9a3e),
  'dark leaves': foliage(0x2f6b43),
  planks: masonry(0xbf9455, 0x84602f, 16, 4, 7),
  // A frame and a short glint from (2, 6) to (6, 2). The rest is clear.
  glass: (x, y) => [0xd5eef5, 1, Number(ring(x, y) === 7 || (x + y === 8 && ring(x, y) < 6))],
  brick: masonry(0xb0533f, 0xcfc3b4, 8, 4, 4),
  lamp: (x, y) => (ring(x, y) === 7 ? [0x8a6a3a, 1] : [0xffe9a8, 1.05 - 0.03 * ring(x, y)]),
  snow: grain(0xf0f5fa, 0.03),
  basalt: grain(0x3d3f48, 0.25),
  gravel: grain(0x8c8580, 0.28),
  'tall grass': (x, y) => [0x67a856, 1.15 - y / 45, Number(x % 3 !== 2 && y > 4 + 9 * speck(x, 0, 7))],
  'blue flower': flower(0x5a7df0),
  'yellow flower': flower(0xf7cf35),
  'rough stone': masonry(0x858890, 0x55575f, 5.5, 4, 3),
  'stone tiles': masonry(0xa3a6ad, 0x6a6d75, 8, 8, 0),
};

/** Tiles are the layers of an array texture, so that they never bleed into each other in the distance. */
function makeTexture(pixels: Uint8ClampedArray, size: number): DataArrayTexture {
  // Uses the same memory without a copy, so the buffer must hold these pixels and nothing else.
  const texture = new DataArrayTexture(new Uint8Array(pixels.buffer), size, size, tileNames.length);
  // Pixels stay sharp from nearby, while mipmaps calm them in the distance.
  texture.magFilter = NearestFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.colorSpace = SRGBColorSpace;
  texture.needsUpdate = true;
  return texture;
}

export function paintVoxelAtlas(): DataArrayTexture {
  const pixels = new Uint8ClampedArray(tileNames.length * tileSize ** 2 * 4);
  let index = 0;
  for (const name of tileNames)
    for (let y = 0; y < tileSize; y++)
      for (let x = 0; x < tileSize; x++) {
        const [color, brightness, opacity = 1] = painters[name](x, y);
        // The clamped array matters here: the middle of a lamp has 255 * 1.05, which becomes 255
        // and doesn't wrap around.
        for (const shift of [16, 8, 0]) pixels[index++] = ((color >> shift) & 255) * brightness;
        pixels[index++] = opacity * 255;
      }
  return makeTexture(pixels, tileSize);
}

/** Cuts an image with rows of square tiles, in the order of `tileNames`. */
export function cutVoxelAtlas(image: CanvasImageSource, width: number): DataArrayTexture {
  // At least 1, for images with fewer pixels than tiles in a row.
  const size = Math.max(1, Math.floor(width / tilesPerRow));
  // One tile wide and all tiles high, so the rows of the canvas are already in the order of the
  // layers.
  const { data } = drawPixels(size, size * tileNames.length, (context) => {
    for (const tile of tileNames.keys()) {
      const [left, top] = [(tile % tilesPerRow) * size, Math.floor(tile / tilesPerRow) * size];
      context.drawImage(image, left, top, size, size, 0, tile * size, size, size);
    }
  });
  return makeTexture(data, size);
}
