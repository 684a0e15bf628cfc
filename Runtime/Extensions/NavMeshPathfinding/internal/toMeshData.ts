import { recastLibrary } from '../recast-navigation';
import type { FloorPiece } from './planFloors';
import type { Corner } from './subtractPolygons';

interface Place {
  x: number;
  y: number;
  /** In the mesh's space, with Y going up. */
  min: [number, number, number];
  max: [number, number, number];
  unit: number;
  radius: number;
  height: number;
  climb: number;
}

const mostCorners = 6;
const none = 0xffff;
/** As Recast marks the edges that lead to other tiles. */
const sides = { left: 0x8000, bottom: 0x8001, right: 0x8002, top: 0x8003 };
const leastRise = 1 / 64;

/** A tile for Detour. Null without pieces. */
export function toMeshData(pieces: readonly FloorPiece[], place: Place) {
  if (pieces.length === 0) return null;
  const recast = recastLibrary.api!;
  const [, lowest] = place.min;
  const rise = Math.max(leastRise, (place.max[1] - lowest) / 0xfff0);
  const points: number[] = [];
  const numbers = new Map<number, number>();
  const toNumber = ([x, y]: Corner, level: number) => {
    const place = (level * 2 ** 16 + x) * 2 ** 16 + y;
    const number = numbers.get(place) ?? numbers.size;
    if (number === numbers.size) points.push(x, level, y);
    numbers.set(place, number);
    return number;
  };
  const polygons = new Uint16Array(2 * mostCorners * pieces.length).fill(none);
  for (const [index, { corners, z, neighbors }] of pieces.entries()) {
    const first = 2 * mostCorners * index;
    const level = Math.round((z - lowest) / rise);
    polygons.set(
      corners.map((corner) => toNumber(corner, level)),
      first,
    );
    polygons.set(
      neighbors.map((neighbor) => (typeof neighbor === 'string' ? sides[neighbor] : (neighbor ?? none))),
      first + mostCorners,
    );
  }

  const parameters = new recast.NavMeshCreateParams();
  const made = [
    new recast.UnsignedShortArray(),
    new recast.UnsignedShortArray(),
    new recast.UnsignedShortArray(),
    new recast.UnsignedCharArray(),
  ] as const;
  const [vertices, edges, flags, areas] = made;
  vertices.copy(points);
  edges.copy(polygons);
  flags.copy(pieces.map(() => 1));
  areas.copy(pieces.map(() => 0));
  // The library has no setters for its pointers. What follows them are details and connections: there are none.
  const { Module } = recast.Raw;
  const at = Module.getPointer(parameters.raw) / 4;
  const pointerOf = (array: (typeof made)[number]) => array.raw.getDataPointer();
  Module.HEAPU32.fill(0, at, at + 19);
  Module.HEAPU32.set(
    [pointerOf(vertices), numbers.size, pointerOf(edges), pointerOf(flags), pointerOf(areas), pieces.length],
    at,
  );
  parameters.setNvp(mostCorners);
  parameters.setTileX(place.x);
  parameters.setTileY(place.y);
  parameters.setTileLayer(0);
  parameters.setBoundsMin(place.min);
  parameters.setBoundsMax(place.max);
  parameters.setWalkableHeight(place.height);
  parameters.setWalkableRadius(place.radius);
  parameters.setWalkableClimb(place.climb);
  parameters.setCellSize(place.unit);
  parameters.setCellHeight(rise);
  // It has its heights in the same unit.
  parameters.setBuildBvTree(place.max[1] - lowest < place.unit * 0xfff0);
  const { success, navMeshData } = recast.createNavMeshData(parameters);
  for (const array of made) array.destroy();
  recast.Raw.destroy(parameters.raw);
  return success ? navMeshData : null;
}
