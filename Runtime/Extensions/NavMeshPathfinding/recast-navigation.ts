import {
  Crowd,
  Detour,
  getNavMeshPositionsAndIndices,
  init,
  NavMesh,
  NavMeshParams,
  NavMeshQuery,
  Raw,
  RecastChunkyTriMesh,
  recastConfigDefaults,
  statusFailed,
  TrianglesArray,
  VerticesArray,
} from '@recast-navigation/core';
import { buildTiledNavMeshRcConfig, generateTileNavMeshData } from '@recast-navigation/generators';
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
    NavMeshQuery,
    RecastChunkyTriMesh,
    TrianglesArray,
    VerticesArray,
    buildTiledNavMeshRcConfig,
    generateTileNavMeshData,
    getNavMeshPositionsAndIndices,
    recastConfigDefaults,
    statusFailed,
  };
});
