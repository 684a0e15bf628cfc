/** A convex polygon: x and y of each corner in turn, as one flat list. */
export type Polygon = number[];

/** A move of the first polygon that ends a collision. */
export interface Separation {
  x: number;
  y: number;
  length: number;
}

const isParallelogram = (box: Polygon): boolean =>
  box.length === 8 &&
  Math.abs(box[0]! + box[4]! - box[2]! - box[6]!) < 1e-6 &&
  Math.abs(box[1]! + box[5]! - box[3]! - box[7]!) < 1e-6;

/**
 * Separating axis test: measures the overlap of two polygons along each axis, and notes the shortest way out along it. An
 * overlap that isn't deeper than `ignored` is none.
 */
function findOverlap(
  a: Polygon,
  b: Polygon,
  axesOf: Polygon,
  separations: Separation[] | null,
  ignored = 0,
): boolean {
  // The other sides of a rectangle are parallel to the first two.
  const end = isParallelogram(axesOf) ? 4 : axesOf.length;
  for (let i = 0, j = axesOf.length - 2; i < end; j = i, i += 2) {
    const normalX = axesOf[j + 1]! - axesOf[i + 1]!;
    const normalY = axesOf[i]! - axesOf[j]!;
    const length = Math.sqrt(normalX * normalX + normalY * normalY);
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

    if (separations) {
      // Out on the side that is nearer.
      const forward = (maxB - minA) / (length * length);
      const backward = (minB - maxA) / (length * length);
      const move = forward < -backward ? forward : backward;
      separations.push({ x: move * normalX, y: move * normalY, length: Math.abs(move) * length });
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

/** A rectangle that isn't rotated, from its left and top. */
const isUpright = (box: Polygon): boolean =>
  box.length === 8 &&
  box[0] === box[6] &&
  box[1] === box[3] &&
  box[2] === box[4] &&
  box[5] === box[7] &&
  box[0]! < box[2]! &&
  box[1]! < box[5]!;
/** Fast path: most boxes are like that. */
function getSeparationsOfUpright(a: Polygon, b: Polygon, ignored: number): Separation[] {
  const [left, right] = [b[0]! - a[2]!, b[2]! - a[0]!];
  const [up, down] = [b[1]! - a[5]!, b[5]! - a[1]!];
  if (Math.max(left, up) >= -ignored || Math.min(right, down) <= ignored) return [];
  const x = right < -left ? right : left;
  const y = down < -up ? down : up;
  const aside = { x, y: 0, length: Math.abs(x) };
  const upright = { x: 0, y, length: Math.abs(y) };
  return upright.length < aside.length ? [upright, aside] : [aside, upright];
}

/** The ways that bring the first polygon out of the second, the shortest first; none when they don't overlap. */
export function getSeparations(a: Polygon, b: Polygon, ignored = 0): Separation[] {
  if (a.length <= 4 || b.length <= 4) return [];
  if (isUpright(a) && isUpright(b)) return getSeparationsOfUpright(a, b, ignored);
  const separations: Separation[] = [];
  if (!findOverlap(a, b, a, separations, ignored) || !findOverlap(a, b, b, separations, ignored)) return [];
  return separations.sort((one, other) => one.length - other.length);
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
