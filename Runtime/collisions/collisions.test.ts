/*
 * Checks the polygon functions against separations and ray hits worked out by hand, then compares
 * grid searches with a plain scan of the same items. Boxes and a diamond make up most polygon
 * cases, so both the upright shortcut and the general axis test run. The grid items and queries
 * come from a seeded generator, so a failure repeats exactly.
 */
import { describe, expect, test } from 'vitest';
import { castRay, doPolygonsOverlap, getSeparations, type Polygon } from './polygons';
import { SpatialGrid } from './SpatialGrid';

/**
 * Corners go round from the top left, the order that the upright shortcut needs to recognise a
 * box.
 */
const box = (left: number, top: number, width: number, height: number): Polygon => [
  ...[left, top, left + width, top],
  ...[left + width, top + height, left, top + height],
];
/**
 * Its upper left side lies on x + y = 10. The corner (4, 4) stays outside it, while (6, 6) is 2
 * past it, which a move of (-1, -1) undoes.
 */
const diamond: Polygon = [10, 0, 20, 10, 10, 20, 0, 10];

describe('polygons', () => {
  test.each<[what: string, a: Polygon, b: Polygon, separation: [number, number] | null]>([
    ['side by side, touching', box(0, 0, 10, 10), box(10, 0, 10, 10), null],
    ['overlapping a little on the right', box(0, 0, 10, 10), box(8, 0, 10, 10), [-2, 0]],
    ['overlapping a little below', box(0, 9, 10, 10), box(0, 0, 10, 10), [0, 1]],
    ['one inside the other, near its top', box(4, 1, 2, 2), box(0, 0, 10, 10), [0, -3]],
    ['a corner in the empty corner of a diamond', box(0, 0, 4, 4), diamond, null],
    ['a corner over the side of a diamond', box(0, 0, 6, 6), diamond, [-1, -1]],
    ['a line, which has no inside', [0, 0, 10, 10], box(0, 0, 10, 10), null],
  ])('%s', (_, a, b, separation) => {
    expect(doPolygonsOverlap(a, b)).toBe(separation !== null);
    const found = getSeparations(a, b)[0] ?? null;
    if (!separation || !found) expect(found).toBe(separation);
    else {
      expect(found.x).toBeCloseTo(separation[0]);
      expect(found.y).toBeCloseTo(separation[1]);
    }
  });

  test('a ray meets the near side, starts inside or misses', () => {
    // The near side is 10 along a ray of 40, so 10 / 40 = 0.25.
    expect(castRay(box(10, 0, 10, 10), 0, 5, 40, 5)).toBeCloseTo(0.25);
    expect(castRay(box(10, 0, 10, 10), 15, 5, 40, 5)).toBe(0);
    expect(castRay(box(10, 0, 10, 10), 0, 5, 5, 5)).toBeNull();
  });
});

test('the grid finds what a brute-force search finds, each once', () => {
  let seed = 7;
  const random = (most: number) => {
    // The product stays below 2^53, so the remainder is exact.
    seed = (seed * 48271) % 2147483647;
    return (seed / 2147483647) * most;
  };
  const makeItem = (size: number) => {
    const [left, top, width, height] = [random(1000) - 200, random(800), random(size), random(size)];
    return {
      getLeft: () => left,
      getTop: () => top,
      getRight: () => left + width,
      getBottom: () => top + height,
    };
  };
  // Mostly small ones, and a few that cover nearly everything.
  const items = Array.from({ length: 400 }, (_, index) => makeItem(index % 50 === 0 ? 900 : 30));
  // Calculations can give an object a non-finite position.
  items.push(makeItem(Number.NaN));
  const grid = new SpatialGrid(items);
  for (let question = 0; question < 100; question++) {
    const [left, top] = [random(1200) - 300, random(1000) - 100];
    const [right, bottom] = [left + random(200), top + random(200)];
    const found: number[] = [];
    // Returning false keeps the search going to the last match.
    grid.search(left, top, right, bottom, (_, index) => {
      found.push(index);
      return false;
    });
    const expected = items.flatMap((item, index) =>
      item.getLeft() < right && item.getRight() > left && item.getTop() < bottom && item.getBottom() > top
        ? [index]
        : [],
    );
    // Matches arrive in cell order, so they are sorted by index first; an item reported twice
    // would still show.
    expect(found.sort((a, b) => a - b)).toEqual(expected);
  }
});
