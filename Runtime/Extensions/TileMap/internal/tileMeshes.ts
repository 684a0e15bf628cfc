import { roundingOffset } from '@runtime/drawing/pixels';
import { Geometry, GlProgram, Shader, type TextureSource } from 'pixi.js';
import { flippedDiagonally, flippedOnX, flippedOnY, hasFlip } from './cells';
import type { TileDefinition } from './EditableTileMap';
import type { PlacedTile } from './layers';

/** How many images one mesh can draw from: every device has as many texture units. */
export const mostImages = 8;

const vertex = `
in vec2 aPosition;
in vec2 aUV;
in vec4 aFrame;
in vec2 aImageAndAlpha;
out vec2 vUV;
out vec4 vFrame;
out vec4 vColor;
out float vImage;
uniform mat3 uProjectionMatrix;
uniform mat3 uWorldTransformMatrix;
uniform vec4 uWorldColorAlpha;
uniform vec2 uResolution;
uniform mat3 uTransformMatrix;
uniform vec4 uColor;
uniform float uRound;

void main() {
  vec2 position = (uProjectionMatrix * (uWorldTransformMatrix * (uTransformMatrix * vec3(aPosition, 1.0)))).xy;
  if (uRound == 1.0) position = floor((position * 0.5 + 0.5) * uResolution + ${roundingOffset}) / uResolution * 2.0 - 1.0;
  gl_Position = vec4(position, 0.0, 1.0);
  vUV = aUV;
  vFrame = aFrame;
  vColor = uWorldColorAlpha * uColor * aImageAndAlpha.y;
  vImage = aImageAndAlpha.x;
}`;

// Neighbouring tiles of the atlas would show as seams: sampling stays inside the tile, and off its smaller mipmaps.
const makeFragment = (imageCount: number) => {
  const images = Array.from({ length: imageCount }, (_, image) => image);
  return `
in vec2 vUV;
in vec4 vFrame;
in vec4 vColor;
in float vImage;
${images.map((image) => `uniform sampler2D uImage${image};`).join('\n')}

void main() {
  vec2 uv = clamp(vUV, vFrame.xy, vFrame.zw);
  ${images.map((image) => `if (vImage < ${image}.5) gl_FragColor = texture2D(uImage${image}, uv, -2.0);`).join('\n  else ')}
  gl_FragColor *= vColor;
}`;
};

export function makeTileShader(images: readonly TextureSource[]): Shader {
  const { length } = images;
  return new Shader({
    glProgram: GlProgram.from({
      name: `tilemap-${length}`,
      vertex,
      fragment: makeFragment(length),
      preferredFragmentPrecision: 'highp',
    }),
    resources: Object.fromEntries(images.map((source, image) => [`uImage${image}`, source])),
  });
}

export interface DrawnTile {
  readonly placed: PlacedTile;
  readonly tile: TileDefinition;
  readonly source: TextureSource;
}

/** A quad for each tile, which draws from one of the images. */
export function makeTileGeometry(tiles: readonly DrawnTile[], images: readonly TextureSource[]): Geometry {
  const positions = new Float32Array(tiles.length * 8);
  const uvs = new Float32Array(tiles.length * 8);
  const frames = new Float32Array(tiles.length * 16);
  const imagesAndAlphas = new Float32Array(tiles.length * 8);
  const indices = new Uint32Array(tiles.length * 6);

  tiles.forEach(({ placed, tile, source }, index) => {
    const { cell } = placed;
    const isSwapped = hasFlip(cell, flippedDiagonally);
    const width = placed.width ?? (isSwapped ? tile.height : tile.width);
    const height = placed.height ?? (isSwapped ? tile.width : tile.height);
    const left = placed.left + (tile.offsetX ?? 0);
    const top = placed.bottom - height + (tile.offsetY ?? 0);
    const image = images.indexOf(source);
    const first = index * 4;
    for (let corner = 0; corner < 4; corner++) {
      const at = first + corner;
      const [x, y] = [corner & 1, corner >> 1];
      const u = hasFlip(cell, flippedOnX) ? 1 - x : x;
      const v = hasFlip(cell, flippedOnY) ? 1 - y : y;
      positions[at * 2] = left + x * width;
      positions[at * 2 + 1] = top + y * height;
      uvs[at * 2] = (tile.x + (isSwapped ? v : u) * tile.width) / source.width;
      uvs[at * 2 + 1] = (tile.y + (isSwapped ? u : v) * tile.height) / source.height;
      frames[at * 4] = (tile.x + 0.5) / source.width;
      frames[at * 4 + 1] = (tile.y + 0.5) / source.height;
      frames[at * 4 + 2] = (tile.x + tile.width - 0.5) / source.width;
      frames[at * 4 + 3] = (tile.y + tile.height - 0.5) / source.height;
      imagesAndAlphas[at * 2] = image;
      imagesAndAlphas[at * 2 + 1] = placed.alpha ?? 1;
    }
    indices.set([first, first + 1, first + 2, first + 1, first + 3, first + 2], index * 6);
  });

  return new Geometry({
    attributes: {
      aPosition: { buffer: positions, format: 'float32x2' },
      aUV: { buffer: uvs, format: 'float32x2' },
      aFrame: { buffer: frames, format: 'float32x4' },
      aImageAndAlpha: { buffer: imagesAndAlphas, format: 'float32x2' },
    },
    indexBuffer: indices,
  });
}
