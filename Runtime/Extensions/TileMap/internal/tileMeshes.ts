import { Geometry, GlProgram, Shader, type TextureSource } from 'pixi.js';
import { flippedDiagonally, flippedOnX, flippedOnY, hasFlip } from './cells';
import type { TileDefinition } from './EditableTileMap';
import type { PlacedTile } from './layers';

const vertex = `
in vec2 aPosition;
in vec2 aUV;
in vec4 aFrame;
in float aAlpha;
out vec2 vUV;
out vec4 vFrame;
out vec4 vColor;
uniform mat3 uProjectionMatrix;
uniform mat3 uWorldTransformMatrix;
uniform vec4 uWorldColorAlpha;
uniform vec2 uResolution;
uniform mat3 uTransformMatrix;
uniform vec4 uColor;
uniform float uRound;
uniform vec2 uImageSize;

void main() {
  vec2 position = (uProjectionMatrix * (uWorldTransformMatrix * (uTransformMatrix * vec3(aPosition, 1.0)))).xy;
  if (uRound == 1.0) position = floor((position * 0.5 + 0.5) * uResolution + 0.5) / uResolution * 2.0 - 1.0;
  gl_Position = vec4(position, 0.0, 1.0);
  vUV = aUV / uImageSize;
  vFrame = (aFrame + vec4(0.5, 0.5, -0.5, -0.5)) / uImageSize.xyxy;
  vColor = uWorldColorAlpha * uColor * aAlpha;
}`;

// Neighbouring tiles of the atlas would show as seams: sampling stays inside the tile, and off its smaller mipmaps.
const fragment = `
in vec2 vUV;
in vec4 vFrame;
in vec4 vColor;
uniform sampler2D uTexture;

void main() {
  gl_FragColor = texture2D(uTexture, clamp(vUV, vFrame.xy, vFrame.zw), -2.0) * vColor;
}`;

export function makeTileShader(source: TextureSource): Shader {
  return new Shader({
    glProgram: GlProgram.from({ name: 'tilemap', vertex, fragment, preferredFragmentPrecision: 'highp' }),
    resources: {
      uTexture: source,
      imageUniforms: { uImageSize: { value: [source.width, source.height], type: 'vec2<f32>' } },
    },
  });
}

/** A quad for each tile. Texture coordinates are in pixels, so that it stays valid when the image is replaced. */
export function makeTileGeometry(tiles: readonly (readonly [PlacedTile, TileDefinition])[]): Geometry {
  const positions = new Float32Array(tiles.length * 8);
  const uvs = new Float32Array(tiles.length * 8);
  const frames = new Float32Array(tiles.length * 16);
  const alphas = new Float32Array(tiles.length * 4);
  const indices = new Uint32Array(tiles.length * 6);

  tiles.forEach(([placed, tile], index) => {
    const { cell } = placed;
    const isSwapped = hasFlip(cell, flippedDiagonally);
    const width = placed.width ?? (isSwapped ? tile.height : tile.width);
    const height = placed.height ?? (isSwapped ? tile.width : tile.height);
    const left = placed.left + (tile.offsetX ?? 0);
    const top = placed.bottom - height + (tile.offsetY ?? 0);
    const first = index * 4;
    for (let corner = 0; corner < 4; corner++) {
      const at = first + corner;
      const [x, y] = [corner & 1, corner >> 1];
      const u = hasFlip(cell, flippedOnX) ? 1 - x : x;
      const v = hasFlip(cell, flippedOnY) ? 1 - y : y;
      positions[at * 2] = left + x * width;
      positions[at * 2 + 1] = top + y * height;
      uvs[at * 2] = tile.x + (isSwapped ? v : u) * tile.width;
      uvs[at * 2 + 1] = tile.y + (isSwapped ? u : v) * tile.height;
      frames.set([tile.x, tile.y, tile.x + tile.width, tile.y + tile.height], at * 4);
      alphas[at] = placed.alpha ?? 1;
    }
    indices.set([first, first + 1, first + 2, first + 1, first + 3, first + 2], index * 6);
  });

  return new Geometry({
    attributes: {
      aPosition: { buffer: positions, format: 'float32x2' },
      aUV: { buffer: uvs, format: 'float32x2' },
      aFrame: { buffer: frames, format: 'float32x4' },
      aAlpha: { buffer: alphas, format: 'float32' },
    },
    indexBuffer: indices,
  });
}
