import type { Text } from 'pixi.js';

/** WebGL has textures of this size on every device that runs games, and mostly of larger ones. */
const safeTextureSize = 4096;
let largestTextureSize: number | undefined;

function getLargestTextureSize(): number {
  if (largestTextureSize) return largestTextureSize;
  const gl = document.createElement('canvas').getContext('webgl2');
  largestTextureSize = (gl?.getParameter(gl.MAX_TEXTURE_SIZE) as number | undefined) || safeTextureSize;
  gl?.getExtension('WEBGL_lose_context')?.loseContext();
  return largestTextureSize;
}

/** In pixels. Larger ones look no better, but would take seconds and gigabytes. */
const largestLetters = 1000;

/**
 * Draws a text with fewer pixels if it is larger than a texture can or should be: otherwise it would be invisible, or
 * stop the game. To call when it has changed, with the resolution of the renderer.
 */
export function fitIntoTexture(text: Text, rendererResolution = 1): void {
  const { width, height } = text.getLocalBounds();
  const { padding, fontSize } = text.style;
  const side = Math.ceil(Math.max(width, height)) + 2 * padding;
  let most = largestLetters / fontSize;
  if (side * rendererResolution > safeTextureSize)
    most = Math.min(most, getLargestTextureSize() / side, safeTextureSize / Math.sqrt(width * height));
  // With null, which its type lacks, a text follows the renderer.
  text.resolution = most < rendererResolution ? most : (null as never);
}
