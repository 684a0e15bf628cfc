import type { NavMesh } from '@recast-navigation/core';
import { clamp } from '@runtime/engine';
import { recastLibrary } from '../recast-navigation';
import { FloorHeights } from './FloorHeights';
import type { NavGeometry, NavSettings } from './NavGeometry';
import type { NavPoint } from './NavWalker';

export interface BuiltMesh {
  navMesh: NavMesh;
  /** With the size that the cells really have. */
  settings: NavSettings;
  /** The exact height of the highest floor within a tolerance of `z`, or else `z`. */
  findFloor(x: number, y: number, z: number, tolerance: number): number;
  dispose(): void;
  /** For a mesh that grows: builds what is missing between two points. */
  cover?(from: NavPoint, to: NavPoint, withDetours: boolean): void;
  /** For a mesh that grows: does a frame's share of the work around the walkers. Returns whether there was any. */
  follow?(positions: readonly NavPoint[]): boolean;
}

/** Larger levels get larger cells: the game waits while a mesh is built. */
const mostCells = 500_000;
/** Recast stores heights in 13 bits. */
const mostLevels = 8000;

export function toRecastTriangles(triangles: readonly number[]) {
  const min = { x: triangles[0]!, y: triangles[1]!, z: triangles[2]! };
  const max = { ...min };
  // Recast has Y going up. Swapping two axes mirrors the triangles, so their corners are swapped too.
  const positions = new Float32Array(triangles.length);
  const indices = new Int32Array(triangles.length / 3);
  for (let corner = 0; corner < indices.length; corner++) {
    const point = { x: triangles[3 * corner]!, y: triangles[3 * corner + 1]!, z: triangles[3 * corner + 2]! };
    positions[3 * corner] = point.x;
    positions[3 * corner + 1] = point.z;
    positions[3 * corner + 2] = point.y;
    indices[corner] = corner + [0, 1, -1][corner % 3]!;
    min.x = Math.min(min.x, point.x);
    min.y = Math.min(min.y, point.y);
    min.z = Math.min(min.z, point.z);
    max.x = Math.max(max.x, point.x);
    max.y = Math.max(max.y, point.y);
    max.z = Math.max(max.z, point.z);
  }
  return { positions, indices, min, max };
}

export const getRecastConfig = ({ cellSize, cellDepth, ...settings }: NavSettings) => ({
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

/** Builds a whole level at once. Null when nothing can be walked on. */
export function buildMesh({ triangles, settings }: NavGeometry): BuiltMesh | null {
  if (!recastLibrary.api || triangles.length === 0) return null;
  const { positions, indices, min, max } = toRecastTriangles(triangles);
  const cellSize = Math.max(1, settings.cellSize, Math.sqrt(((max.x - min.x) * (max.y - min.y)) / mostCells));
  const cellDepth = Math.max(1, settings.cellDepth, (max.z - min.z) / mostLevels);
  const { navMesh } = recastLibrary.api.generateSoloNavMesh(positions, indices, {
    bounds: [
      [min.x, min.z - cellDepth, min.y],
      [max.x, max.z + cellDepth, max.y],
    ],
    ...getRecastConfig({ ...settings, cellSize, cellDepth }),
  });
  if (!navMesh) return null;
  const floors = new FloorHeights(triangles, min, max);
  return {
    navMesh,
    settings: { ...settings, cellSize, cellDepth },
    findFloor: (x, y, z, tolerance) => floors.find(x, y, z, tolerance),
    dispose: () => navMesh.destroy(),
  };
}
