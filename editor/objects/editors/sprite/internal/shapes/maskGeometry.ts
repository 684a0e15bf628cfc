/*
 * Finds where a vertex can be added to a polygon and when a dragged one has become superfluous.
 * Polygons are closed, so the first vertex follows the last one. Coordinates are in image pixels,
 * and callers either divide their screen distances by the zoom or pass the zoom. The find
 * functions only read the polygon, while inserting and splitting alter it in place.
 */
import type { Polygon2d, Vector2f } from '@core/library';

export interface Position {
  x: number;
  y: number;
}

const getDistance = (a: Position, b: Position) => Math.hypot(a.x - b.x, a.y - b.y);

function getClosestPoint(start: Position, end: Position, point: Position): Position {
  const [x, y] = [end.x - start.x, end.y - start.y];
  // From (0, 0) to (100, 0), the point (50, 4) gives 5000 / 10000 = 0.5, hence (50, 0). When both
  // ends coincide, 0 / 0 is NaN and becomes 0, which selects the start.
  const projection = ((point.x - start.x) * x + (point.y - start.y) * y) / (x * x + y * y) || 0;
  // Clamping keeps the result on the segment instead of on the endless line.
  const ratio = Math.min(1, Math.max(0, projection));
  return { x: start.x + ratio * x, y: start.y + ratio * y };
}

/** Edge `index` ends at the vertex of that index. */
const getEdges = ({ vertices: { items } }: Polygon2d) =>
  items.map((end, index) => ({ start: items.at(index - 1)!, end, index }));

/** Where a vertex could be inserted near a position: on an edge, away from its ends. */
export function findNearestEdgePoint(
  polygons: readonly Polygon2d[],
  position: Position,
  endDistance: number,
  maxDistance: number,
) {
  let nearest: { polygon: Polygon2d; index: number; point: Position } | null = null;
  for (const polygon of polygons) {
    for (const { start, end, index } of getEdges(polygon)) {
      const point = getClosestPoint(start, end, position);
      if (Math.min(getDistance(point, start), getDistance(point, end)) <= endDistance) continue;
      // The comparison is strict, so the first of two equally near edges wins, and an edge at
      // exactly maxDistance is ignored.
      if (getDistance(point, position) < (nearest ? getDistance(nearest.point, position) : maxDistance))
        nearest = { polygon, index, point };
    }
  }
  return nearest;
}

/**
 * An edge has the index of its end, so inserting there puts the vertex between both ends. The
 * returned object is the one placed in the list, where the overlay looks it up again to drag it.
 */
export function insertVertex({ vertices }: Polygon2d, index: number, { x, y }: Position): Vector2f {
  const vertex = new vn.Vector2f(x, y);
  vertices.items.splice(index, 0, vertex);
  return vertex;
}

export function splitLongestEdge(polygon: Polygon2d): void {
  // getEdges returns a new array, so sorting leaves the vertices in order. Among equally long
  // edges the first is split, and a polygon without vertices gets one at (0, 0).
  const [edge] = getEdges(polygon).sort((a, b) => getDistance(b.start, b.end) - getDistance(a.start, a.end));
  if (edge)
    insertVertex(polygon, edge.index, {
      x: (edge.start.x + edge.end.x) / 2,
      y: (edge.start.y + edge.end.y) / 2,
    });
  else insertVertex(polygon, 0, { x: 0, y: 0 });
}

/** Where a dragged vertex snaps when it has become useless: onto a neighbor, or onto the line between them. */
export function findMergePoint(
  { vertices: { items } }: Polygon2d,
  index: number,
  zoom: number,
): Position | null {
  // Dropping a vertex from a triangle would leave no area.
  if (items.length <= 3) return null;
  const [previous, vertex, next] = [items.at(index - 1)!, items[index]!, items[(index + 1) % items.length]!];
  // A neighbor takes priority over the line. At zoom 2, the limits are 5 image pixels for a
  // neighbor and 2.5 for the line.
  const neighbor = [previous, next].find((other) => getDistance(other, vertex) < 10 / zoom);
  const point = getClosestPoint(previous, next, vertex);
  return neighbor ?? (getDistance(point, vertex) < 5 / zoom ? point : null);
}
