/*
 * Checks the convexity test of polygons on shapes that each exercise one of its conditions.
 */
import { expect, test } from 'vitest';
import { Polygon2d } from './Polygon2d';

const points = (...coordinates: [number, number][]) => coordinates.map(([x, y]) => ({ x, y }));

// The arrow fails because its corner at 4, 4 turns against the others. The star's corners all turn
// one way, so only the sum of its turns rules it out.
test.each([
  ['a triangle', points([0, 0], [4, 0], [0, 4]), true],
  ['the same the other way round', points([0, 4], [4, 0], [0, 0]), true],
  ['a corner on an edge', points([0, 0], [2, 0], [4, 0], [4, 4], [0, 4]), true],
  ['an arrow', points([0, 0], [4, 4], [8, 0], [4, 10]), false],
  ['a star', points([0, 3], [10, 3], [2, 9], [5, 0], [8, 9]), false],
  ['a line', points([0, 0], [4, 0]), false],
])('%s is convex: %s', (_, vertices, isConvex) => {
  expect(Polygon2d.from(vertices).isConvex()).toBe(isConvex);
});
