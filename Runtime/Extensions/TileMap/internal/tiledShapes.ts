import earcut from 'earcut';
import type { TaggedHitBox } from './layers';
import type { Classified, TiledObject } from './tiledFormat';

export const getClass = (item: Classified): string => item.class || item.type || '';

const ellipseCornerCount = 12;

/** Points, lines and texts have no area, and so no outline. */
function getOutline({ polygon, ellipse, text, gid, width = 0, height = 0 }: TiledObject): number[] {
  if (polygon) return polygon.flatMap(({ x, y }) => [x, y]);
  if (text || width <= 0 || height <= 0) return [];
  if (ellipse)
    return Array.from({ length: ellipseCornerCount }, (_, corner) => {
      const angle = (corner / ellipseCornerCount) * 2 * Math.PI;
      return [((1 + Math.cos(angle)) * width) / 2, ((1 + Math.sin(angle)) * height) / 2];
    }).flat();
  // The position of a tile is its bottom left corner.
  const top = gid ? -height : 0;
  return [0, top, width, top, width, top + height, 0, top + height];
}

function isConvex(outline: readonly number[]): boolean {
  const at = (index: number) => outline[index % outline.length]!;
  const turns = new Set<number>();
  for (let i = 0; i < outline.length; i += 2)
    turns.add(
      Math.sign(
        (at(i + 2) - at(i)) * (at(i + 5) - at(i + 3)) - (at(i + 3) - at(i + 1)) * (at(i + 4) - at(i + 2)),
      ),
    );
  return !(turns.has(1) && turns.has(-1));
}

const mostCorners = 1000;
/** The sum of their squares, for one map: 10 outlines of 1000 corners, or 100,000 of 10. */
const mostSquaredCorners = 10 * mostCorners ** 2;

/** Throws when splitting the outlines would block the page: one that crosses itself can take time cubic in its corners. */
export function checkOutlines(objects: readonly TiledObject[]): void {
  const counts = objects.map(({ polygon }) => polygon?.length ?? 0);
  if (
    counts.some((count) => count > mostCorners) ||
    counts.reduce((sum, count) => sum + count ** 2, 0) > mostSquaredCorners
  )
    throw new Error('The shapes of the map have too many corners.');
}

/** Collisions only work with convex polygons. */
function splitIntoConvex(outline: number[]): number[][] {
  if (isConvex(outline)) return [outline];
  const corners = earcut(outline).flatMap((index) => outline.slice(index * 2, index * 2 + 2));
  return Array.from({ length: corners.length / 6 }, (_, index) => corners.slice(index * 6, index * 6 + 6));
}

/** An object without a class takes the given one. */
export function readHitBoxes(object: TiledObject, inheritedTag: string): TaggedHitBox[] {
  const outline = getOutline(object);
  if (outline.length < 6) return [];
  const angle = ((object.rotation ?? 0) / 180) * Math.PI;
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  for (let i = 0; i < outline.length; i += 2) {
    const [x, y] = [outline[i]!, outline[i + 1]!];
    outline[i] = object.x + x * cos - y * sin;
    outline[i + 1] = object.y + x * sin + y * cos;
  }
  return splitIntoConvex(outline).map((polygon) => ({ tag: getClass(object) || inheritedTag, polygon }));
}
