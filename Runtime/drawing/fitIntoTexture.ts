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

/**
 * Draws a text with fewer pixels if it is larger than a texture can be: otherwise it would be invisible. To call when it
 * has changed, with the resolution of the renderer.
 */
export function fitIntoTexture(text: Text, rendererResolution = 1): void {
  const { width, height } = text.getLocalBounds();
  const side = Math.ceil(Math.max(width, height)) + 2 * text.style.padding;
  const isTooLarge =
    side * rendererResolution > safeTextureSize && side * rendererResolution > getLargestTextureSize();
  // With null, which its type lacks, a text follows the renderer.
  text.resolution = isTooLarge ? getLargestTextureSize() / side : (null as never);
}
