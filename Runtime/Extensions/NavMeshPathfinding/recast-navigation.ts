import {
  Crowd,
  Detour,
  getNavMeshPositionsAndIndices,
  init,
  NavMesh,
  NavMeshParams,
  Raw,
  RecastChunkyTriMesh,
  recastConfigDefaults,
  statusFailed,
  TrianglesArray,
  VerticesArray,
} from '@recast-navigation/core';
import {
  buildTiledNavMeshRcConfig,
  generateSoloNavMesh,
  generateTileNavMeshData,
} from '@recast-navigation/generators';
import { loadLibrary } from '@runtime/engine';

/** The WebAssembly module is inside this script, so that games also run from `file://`. */
export const recastLibrary = loadLibrary('Recast Navigation', async () => {
  await init();
  return {
    Crowd,
    Raw,
    Detour,
    NavMesh,
    NavMeshParams,
    RecastChunkyTriMesh,
    TrianglesArray,
    VerticesArray,
    buildTiledNavMeshRcConfig,
    generateSoloNavMesh,
    generateTileNavMeshData,
    getNavMeshPositionsAndIndices,
    recastConfigDefaults,
    statusFailed,
  };
});
