/** A convex polygon: x and y of each corner in turn, as one flat list. */
export type Polygon = number[];

/** The minimum translation vector: the shortest move of the first polygon that ends a collision. */
export interface Separation {
  x: number;
  y: number;
}

/**
 * Separating axis test: measures the overlap of two polygons along each axis, and keeps the first smallest one. One that
 * isn't deeper than `ignored` is none.
 */
function findOverlap(
  a: Polygon,
  b: Polygon,
  axesOf: Polygon,
  separation: Separation | null,
  ignored = 0,
): boolean {
  for (let i = 0, j = axesOf.length - 2; i < axesOf.length; j = i, i += 2) {
    const normalX = axesOf[j + 1]! - axesOf[i + 1]!;
    const normalY = axesOf[i]! - axesOf[j]!;
    const length = Math.hypot(normalX, normalY);
    if (length === 0) continue;

    let minA = Number.POSITIVE_INFINITY;
    let maxA = Number.NEGATIVE_INFINITY;
    for (let k = 0; k < a.length; k += 2) {
      const at = a[k]! * normalX + a[k + 1]! * normalY;
      if (at < minA) minA = at;
      if (at > maxA) maxA = at;
    }
    let minB = Number.POSITIVE_INFINITY;
    let maxB = Number.NEGATIVE_INFINITY;
    for (let k = 0; k < b.length; k += 2) {
      const at = b[k]! * normalX + b[k + 1]! * normalY;
      if (at < minB) minB = at;
      if (at > maxB) maxB = at;
    }
    const least = ignored * length;
    if (maxA <= minB + least || maxB <= minA + least) return false;

    if (separation) {
      // Out on the side that is nearer.
      const forward = (maxB - minA) / (length * length);
      const backward = (minB - maxA) / (length * length);
      const move = forward < -backward ? forward : backward;
      const x = move * normalX;
      const y = move * normalY;
      if (x * x + y * y < separation.x * separation.x + separation.y * separation.y) {
        separation.x = x;
        separation.y = y;
      }
    }
  }
  return true;
}

/** Whether the bounds of a polygon overlap a rectangle: quick to tell for thousands of polygons. */
export function isPolygonNear(
  polygon: Polygon,
  left: number,
  top: number,
  right: number,
  bottom: number,
): boolean {
  let minX = Number.POSITIVE_INFINITY;
  let maxX = Number.NEGATIVE_INFINITY;
  let minY = Number.POSITIVE_INFINITY;
  let maxY = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < polygon.length; i += 2) {
    minX = Math.min(minX, polygon[i]!);
    maxX = Math.max(maxX, polygon[i]!);
    minY = Math.min(minY, polygon[i + 1]!);
    maxY = Math.max(maxY, polygon[i + 1]!);
  }
  return minX < right && maxX > left && minY < bottom && maxY > top;
}

/** Whether two convex polygons overlap, by more than `ignored` pixels; only touching doesn't count. */
export function doPolygonsOverlap(a: Polygon, b: Polygon, ignored = 0): boolean {
  return (
    a.length > 4 && b.length > 4 && findOverlap(a, b, a, null, ignored) && findOverlap(a, b, b, null, ignored)
  );
}

/** The shortest move that brings the first polygon out of the second; none when they don't overlap. */
export function getSeparation(a: Polygon, b: Polygon): Separation | null {
  if (a.length <= 4 || b.length <= 4) return null;
  const separation = { x: Number.MAX_SAFE_INTEGER, y: 0 };
  return findOverlap(a, b, a, separation) && findOverlap(a, b, b, separation) ? separation : null;
}

export function isPointInPolygon(polygon: Polygon, x: number, y: number): boolean {
  let isInside = false;
  for (let i = 0, j = polygon.length - 2; i < polygon.length; j = i, i += 2) {
    const [xi, yi, xj, yj] = [polygon[i]!, polygon[i + 1]!, polygon[j]!, polygon[j + 1]!];
    if (yi > y !== yj > y && x < ((xj - xi) * (y - yi)) / (yj - yi) + xi) isInside = !isInside;
  }
  return isInside;
}

/** Where a ray from one point to another first meets a polygon, from 0 (start) to 1 (end); none when it misses. */
export function castRay(
  polygon: Polygon,
  fromX: number,
  fromY: number,
  toX: number,
  toY: number,
): number | null {
  const rayX = toX - fromX;
  const rayY = toY - fromY;
  let nearest: number | null = isPointInPolygon(polygon, fromX, fromY) ? 0 : null;
  for (let i = 0, j = polygon.length - 2; nearest !== 0 && i < polygon.length; j = i, i += 2) {
    const edgeX = polygon[i]! - polygon[j]!;
    const edgeY = polygon[i + 1]! - polygon[j + 1]!;
    const cross = rayX * edgeY - rayY * edgeX;
    if (cross === 0) continue;
    const startX = polygon[j]! - fromX;
    const startY = polygon[j + 1]! - fromY;
    const alongRay = (startX * edgeY - startY * edgeX) / cross;
    const alongEdge = (startX * rayY - startY * rayX) / cross;
    if (alongRay < 0 || alongRay > 1 || alongEdge < 0 || alongEdge > 1) continue;
    if (nearest === null || alongRay < nearest) nearest = alongRay;
  }
  return nearest;
}
