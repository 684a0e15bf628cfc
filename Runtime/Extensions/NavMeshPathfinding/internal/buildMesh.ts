import type { NavMesh } from '@recast-navigation/core';
import { clamp } from '@runtime/engine';
import { recastLibrary } from '../recast-navigation';
import { FloorHeights } from './FloorHeights';
import type { NavGeometry, NavSettings } from './NavGeometry';

export interface BuiltMesh {
  navMesh: NavMesh;
  floors: FloorHeights;
  /** With the size that the cells really have. */
  settings: NavSettings;
}

/** Larger levels get larger cells: the game waits while a mesh is built. */
const mostCells = 500_000;
/** Recast stores heights in 13 bits. */
const mostLevels = 8000;

/** Null when nothing can be walked on. */
export function buildMesh({ triangles, settings }: NavGeometry): BuiltMesh | null {
  if (!recastLibrary.api || triangles.length === 0) return null;
  const min = { x: triangles[0]!, y: triangles[1]!, z: triangles[2]! };
  const max = { ...min };
  // Recast has Y going up. Swapping two axes mirrors the triangles, so their corners are swapped too.
  const positions = new Float32Array(triangles.length);
  const indices = new Uint32Array(triangles.length / 3);
  for (let corner = 0; corner < indices.length; corner++) {
    const point = { x: triangles[3 * corner]!, y: triangles[3 * corner + 1]!, z: triangles[3 * corner + 2]! };
    positions.set([point.x, point.z, point.y], 3 * corner);
    indices[corner] = corner + [0, 1, -1][corner % 3]!;
    for (const axis of ['x', 'y', 'z'] as const) {
      min[axis] = Math.min(min[axis], point[axis]);
      max[axis] = Math.max(max[axis], point[axis]);
    }
  }

  const cellSize = Math.max(1, settings.cellSize, Math.sqrt(((max.x - min.x) * (max.y - min.y)) / mostCells));
  const cellDepth = Math.max(1, settings.cellDepth, (max.z - min.z) / mostLevels);
  const { navMesh } = recastLibrary.api.generateSoloNavMesh(positions, indices, {
    bounds: [
      [min.x, min.z - cellDepth, min.y],
      [max.x, max.z + cellDepth, max.y],
    ],
    cs: cellSize,
    ch: cellDepth,
    walkableSlopeAngle: clamp(settings.slopeMaxAngle, 0.1, 89),
    walkableHeight: Math.max(3, Math.ceil(settings.walkableDepth / cellDepth)),
    walkableClimb: Math.max(0, Math.floor(settings.stairHeightMax / cellDepth)),
    walkableRadius: Math.ceil(settings.walkableRadius / cellSize),
    maxEdgeLen: 60,
    maxSimplificationError: 1,
    minRegionArea: 2,
  });
  if (!navMesh) return null;
  return {
    navMesh,
    floors: new FloorHeights(triangles, min, max),
    settings: { ...settings, cellSize, cellDepth },
  };
}
