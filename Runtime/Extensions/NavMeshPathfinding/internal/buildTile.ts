import type { Area } from '../../internal/Terrain';
import { recastLibrary } from '../recast-navigation';
import { FloorHeights } from './FloorHeights';
import type { FittedSettings, RasterConfig } from './fitSettings';
import { type FloorPiece, type Prism, planFloors } from './planFloors';
import { isInside, type Polygon, toPolygon } from './subtractPolygons';
import { toMeshData } from './toMeshData';

interface Place {
  x: number;
  y: number;
  area: Area;
}
/** Where there is no floor, both are null. */
interface BuiltTile {
  data: ReturnType<typeof toMeshData>;
  /** Null if all is at the height of the mesh. */
  floors: FloorHeights | null;
}

export const mostPolygons = 2 ** 10;
/** How finely corners are stored, along the side of a tile. */
const unitsPerTile = 2 ** 15;
/** In pixels: who is just as wide as a way fits through. */
const tolerance = 0.5;
/** In a tile: comparing the sides of more shapes that aren't upright rectangles would take too long. */
const mostSlanted = 200;

const wholeTile = { left: 0, top: 0, right: unitsPerTile, bottom: unitsPerTile };
/** Open worlds have hundreds of tiles that are nothing but floor. */
const bareFloor = planFloors(
  wholeTile,
  [{ outline: toPolygon(wholeTile), bottom: 0, top: 0, isFloor: true }],
  { radius: 0, height: 1, climb: 0 },
);

const isRectangle = (outline: Polygon): boolean =>
  outline.every(([x, y], index) => {
    const [nextX, nextY] = outline[(index + 1) % outline.length]!;
    return Math.abs(x - nextX) < 1e-6 || Math.abs(y - nextY) < 1e-6;
  });

function planTile(
  { area }: Place,
  prisms: readonly Prism[],
  settings: FittedSettings,
): readonly FloorPiece[] {
  const { left, top, right, bottom } = area;
  const { walkableRadius: radius, walkableDepth: height, stairHeightMax: climb } = settings;
  const [first] = prisms;
  const reach = 2 * radius;
  const around = { left: left - reach, top: top - reach, right: right + reach, bottom: bottom + reach };
  if (
    prisms.length === 1 &&
    first!.isFloor &&
    toPolygon(around).every(([x, y]) => isInside(first!.outline, x, y))
  )
    return bareFloor.map((piece) => ({ ...piece, z: first!.top }));

  const unit = (right - left) / unitsPerTile;
  const toUnits = ([x, y]: Polygon[number]) =>
    [Math.round((x - left) / unit), Math.round((y - top) / unit)] as const;
  return planFloors(
    wholeTile,
    prisms.map((prism) => ({ ...prism, outline: prism.outline.map(toUnits) })),
    { radius: Math.max(0, radius - tolerance) / unit, height, climb },
  );
}

/** Ways are as wide as they look. Returns null where there is too much for that. */
export function buildExactTile(
  place: Place,
  prisms: readonly Prism[],
  settings: FittedSettings,
): BuiltTile | null {
  if (prisms.filter(({ outline }) => !isRectangle(outline)).length > mostSlanted) return null;
  const pieces = planTile(place, prisms, settings);
  if (pieces.length === 0) return { data: null, floors: null };
  if (pieces.length > mostPolygons) return null;
  const { x, y, area } = place;
  const heights = new Set(pieces.map(({ z }) => z));
  const data = toMeshData(pieces, {
    ...{ x, y, unit: (area.right - area.left) / unitsPerTile },
    min: [area.left, Math.min(...heights), area.top],
    max: [area.right, Math.max(...heights), area.bottom],
    radius: settings.walkableRadius,
    height: settings.walkableDepth,
    climb: settings.stairHeightMax,
  });
  if (!data) return null;
  if (heights.size === 1) return { data, floors: null };
  const triangles = prisms
    .filter(({ top }) => heights.has(top))
    .flatMap(({ outline, top }) =>
      outline.slice(2).flatMap((corner, index) => {
        const [first, second] = [outline[0]!, outline[index + 1]!];
        return [...first, top, ...second, top, ...corner, top];
      }),
    );
  return { data, floors: new FloorHeights(triangles, area) };
}

function toRecastTriangles(triangles: readonly number[]) {
  let [lowest, highest] = [Infinity, -Infinity];
  // Recast has Y going up. Swapping two axes mirrors the triangles, so their corners are swapped too.
  const positions = new Float32Array(triangles.length);
  const indices = new Int32Array(triangles.length / 3);
  for (let corner = 0; corner < indices.length; corner++) {
    const z = triangles[3 * corner + 2]!;
    positions[3 * corner] = triangles[3 * corner]!;
    positions[3 * corner + 1] = z;
    positions[3 * corner + 2] = triangles[3 * corner + 1]!;
    indices[corner] = corner + [0, 1, -1][corner % 3]!;
    lowest = Math.min(lowest, z);
    highest = Math.max(highest, z);
  }
  return { positions, indices, lowest, highest };
}

/** For slopes and models. Ways have to be some cells wider than the walkers. */
export function buildRasterTile(
  { x, y, area }: Place,
  triangles: readonly number[],
  config: RasterConfig,
): BuiltTile {
  if (triangles.length === 0) return { data: null, floors: null };
  const recast = recastLibrary.api!;
  const { positions, indices, lowest, highest } = toRecastTriangles(triangles);
  const corners = new recast.VerticesArray();
  const faces = new recast.TrianglesArray();
  const index = new recast.RecastChunkyTriMesh();
  corners.copy(positions);
  faces.copy(indices);
  index.init(corners, faces, indices.length / 3, 256);
  const built = recast.generateTileNavMeshData(corners, faces, config, index, {
    x,
    y,
    bmin: [area.left, lowest - config.ch, area.top],
    bmax: [area.right, highest + config.ch, area.bottom],
  });
  for (const made of [corners, faces, index]) made.destroy();
  const data = (built.success && built.data) || null;
  return { data, floors: data && new FloorHeights(triangles, area) };
}
