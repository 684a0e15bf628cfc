/*
 * Checks `isPolygonConvex` with both winding directions, corners on a straight edge, a dent, a
 * repeated vertex, and points without an area.
 */
import { expect, test } from 'vitest';
import { isPolygonConvex } from './isPolygonConvex';

test.each([
  ['0 0,10 0,0 10', true],
  ['0 10,10 0,0 0', true],
  ['0 0,5 0,10 0,10 10,0 10', false],
  ['0 10,10 10,10 0,5 0,0 0', true],
  ['0 0,10 0,2 2,0 10', false],
  ['0 10,10 0,0 0,0 0', false],
  ['0 0,0 5,0 10', false],
  ['0 0,5 5', false],
])('%s: %s', (text, isConvex) => {
  // Turns "5 0,10 0" into [[5, 0], [10, 0]].
  const vertices = text.split(',').map((pair) => pair.split(' ').map(Number));
  expect(isPolygonConvex(vertices.map(([x = 0, y = 0]) => ({ x, y })))).toBe(isConvex);
});
