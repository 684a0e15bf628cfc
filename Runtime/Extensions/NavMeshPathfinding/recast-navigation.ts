import {
  Crowd,
  createNavMeshData,
  Detour,
  getNavMeshPositionsAndIndices,
  init,
  NavMesh,
  NavMeshCreateParams,
  NavMeshParams,
  NavMeshQuery,
  Raw,
  RecastChunkyTriMesh,
  recastConfigDefaults,
  statusFailed,
  TrianglesArray,
  UnsignedCharArray,
  UnsignedShortArray,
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
    NavMeshCreateParams,
    NavMeshParams,
    NavMeshQuery,
    RecastChunkyTriMesh,
    TrianglesArray,
    UnsignedCharArray,
    UnsignedShortArray,
    VerticesArray,
    createNavMeshData,
    buildTiledNavMeshRcConfig,
    generateTileNavMeshData,
    getNavMeshPositionsAndIndices,
    recastConfigDefaults,
    statusFailed,
  };
});
