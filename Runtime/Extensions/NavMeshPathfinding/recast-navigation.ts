import { Crowd, getNavMeshPositionsAndIndices, init, Raw } from '@recast-navigation/core';
import { generateSoloNavMesh } from '@recast-navigation/generators';
import { loadLibrary } from '@runtime/engine';

/** The WebAssembly module is inside this script, so that games also run from `file://`. */
export const recastLibrary = loadLibrary('Recast Navigation', async () => {
  await init();
  return { Crowd, Raw, generateSoloNavMesh, getNavMeshPositionsAndIndices };
});
