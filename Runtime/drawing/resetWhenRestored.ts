import type { WebGLRenderer } from 'pixi.js';

/**
 * After a lost graphics context, PixiJS believes that the texture units from the 17th on still have their textures, and
 * doesn't know what another renderer has set up anew. To call again for each renderer that has joined its context.
 */
export const resetWhenRestored = (renderer: WebGLRenderer): void =>
  renderer.canvas.addEventListener('webglcontextrestored', () => renderer.resetState());
