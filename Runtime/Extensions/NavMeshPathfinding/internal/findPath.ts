import { getFlatDistance } from '../../internal/getFlatDistance';
import type { NavPoint, NavWalker } from './NavWalker';
import type { TiledMesh } from './TiledMesh';

/** In pixels: who can't get to a goal goes as close to it as that. */
const farthestGoal = 1600;
const wallCheckStep = 6;

/** Between the scene and Recast, which has Y going up. */
export const swapAxes = ({ x, y, z }: NavPoint): NavPoint => ({ x, y: z, z: y });

/** The closest walkable point, at most `reach` to the side. */
function findClosest(mesh: TiledMesh, point: NavPoint, reach: number): NavPoint | null {
  if (!Number.isFinite(point.x + point.y + point.z)) return null;
  const { walkableRadius, walkableDepth } = mesh.settings;
  // A walker can be wider than all that the mesh is for.
  const near = Math.min(reach, Math.max(farthestGoal, walkableRadius));
  const side = near + walkableRadius + mesh.getTolerance(point);
  const { nearestRef, nearestPoint } = mesh.query.findNearestPoly(swapAxes(point), {
    halfExtents: { x: side, y: near + walkableDepth, z: side },
  });
  return nearestRef ? swapAxes(nearestPoint) : null;
}
/** As far as the mesh has one. */
export function findPath(
  mesh: TiledMesh,
  walker: NavWalker,
  goal: NavPoint,
): { path: NavPoint[]; end: NavPoint | null } {
  const start = findStart(mesh, walker);
  if (!start) return { path: [], end: null };
  let end = findClosest(mesh, goal, 0);
  let path = end ? findPathBetween(mesh, start, end) : [];
  if (end && getFlatDistance(path.at(-1) ?? start, end) < 1) return { path, end };

  const isInWall = mesh.isInWall(goal);
  if (!end) {
    for (let reach = 50; !end && reach <= farthestGoal; reach *= 2)
      if (isInWall || walker.acceptsPartialPaths) end = findClosest(mesh, goal, reach);
    if (!end) return { path: [], end };
    path = findPathBetween(mesh, start, end);
  }
  const last = path.at(-1);
  // The closest place can be on the other side of the wall.
  return { path, end: isInWall && last && isBesideWall(mesh, last, goal) ? last : end };
}
function findPathBetween(mesh: TiledMesh, start: NavPoint, end: NavPoint): NavPoint[] {
  const { path } = mesh.query.computePath(swapAxes(start), swapAxes(end), {
    maxPathPolys: 2048,
    halfExtents: { x: 1, y: mesh.settings.walkableDepth, z: 1 },
  });
  // Where it meets the edges of tiles, some points are there twice, almost.
  return path
    .map(swapAxes)
    .filter((point, index, all) => index === 0 || getFlatDistance(point, all[index - 1]!) > 0.1);
}
/**
 * Where a walker sets out on the mesh, which only has ways that are wide enough for the largest walker. Null if the closest of
 * them is behind a wall.
 */
export function findStart(mesh: TiledMesh, { position, radius }: NavWalker): NavPoint | null {
  const start = findClosest(mesh, position, radius);
  if (!start || getFlatDistance(start, position) <= radius) return start;
  const between = findWalls(mesh, position, start);
  return !between[0] && between.includes(true) ? null : start;
}
/** Whether there is nothing but a wall between a place and a point in that wall. */
function isBesideWall(mesh: TiledMesh, place: NavPoint, point: NavPoint): boolean {
  const beside = 1.5 * mesh.settings.walkableRadius + mesh.getTolerance(place);
  const between = findWalls(mesh, point, place);
  return !between.slice(0, -Math.ceil(beside / wallCheckStep)).includes(false);
}
/** Whether there is a wall, from step to step. */
function findWalls(mesh: TiledMesh, from: NavPoint, to: NavPoint): boolean[] {
  const steps = Math.ceil(getFlatDistance(from, to) / wallCheckStep);
  return Array.from({ length: steps + 1 }, (_, step) => {
    const share = steps && step / steps;
    const x = from.x + (to.x - from.x) * share;
    return mesh.isInWall({ x, y: from.y + (to.y - from.y) * share, z: from.z });
  });
}
