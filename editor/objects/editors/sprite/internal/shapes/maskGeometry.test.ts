/*
 * Checks on a 100 by 100 square that inserting, splitting and merging vertices respect their
 * distance limits. The core library is created first because the geometry code builds vertices
 * through the global vn.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import { findMergePoint, findNearestEdgePoint, insertVertex, splitLongestEdge } from './maskGeometry';

globalThis.vn = createCoreLibrary();

test('vertices are inserted on edges away from their ends, and merge when they add nothing', () => {
  const square = vn.Polygon2d.from([
    { x: 0, y: 0 },
    { x: 100, y: 0 },
    { x: 100, y: 100 },
    { x: 0, y: 100 },
  ]);
  // The closest point of the top edge, (15, 0), is only 15 from a corner, within the 20 to avoid.
  expect(findNearestEdgePoint([square], { x: 15, y: 2 }, 20, 10)).toBeNull();
  expect(findNearestEdgePoint([square], { x: 50, y: 4 }, 20, 10)).toMatchObject({
    index: 1,
    point: { x: 50, y: 0 },
  });
  expect(findMergePoint(square, 0, 1)).toBeNull();
  splitLongestEdge(square);
  expect(square.vertices.at(0)).toMatchObject({ x: 0, y: 50 });
  insertVertex(square, 2, { x: 50, y: 4 });
  expect(findMergePoint(square, 2, 1)).toEqual({ x: 50, y: 0 });
  // The vertex is 4 away from the line: under 5 / 1, but not under 5 / 2.
  expect(findMergePoint(square, 2, 2)).toBeNull();
});
