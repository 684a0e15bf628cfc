/*
 * Compares the tree's answer with a plain search through all triangles, for 300 random rays per
 * model, from a fixed seed so that a failure can be repeated.
 */
import { MathUtils, Ray, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { near } from '../../../testing/near';
import { TriangleTree } from './TriangleTree';

// With a fanout of 8, 60 triangles make two levels of boxes, and 2000 make four: 250, 32, 4 and 1.
test.each([0, 60, 2000])('of %d triangles, a ray meets the first one on its way', (count) => {
  MathUtils.seededRandom(1);
  const random = () => MathUtils.seededRandom() - 0.5;
  const randomPoint = (size: number) => new Vector3(random(), random(), random()).multiplyScalar(size);
  const triangles = Array.from({ length: count }, () => {
    const place = randomPoint(1);
    return [0, 1, 2].map(() => randomPoint(0.2).add(place));
  });
  const tree = new TriangleTree(new Float32Array(triangles.flat().flatMap((corner) => corner.toArray())));
  const found = Array.from({ length: 300 }, () => {
    const [from, way] = [randomPoint(2), randomPoint(3)];
    const ray = new Ray(from, way);
    const shares = triangles.flatMap(([a, b, c]) => {
      const hit = ray.intersectTriangle(a!, b!, c!, false, new Vector3());
      return hit ? [hit.distanceTo(from) / way.length()] : [];
    });
    // Infinity when nothing is hit, which counts as beyond the end of the way, like any share
    // above 1.
    const first = Math.min(...shares);
    expect(tree.findFirst(from, way)?.share ?? null).toEqual(first <= 1 ? near(first, 1e-4) : null);
    return first <= 1;
  });
  // Without a single hit, comparing null with null would prove nothing.
  expect(found.includes(true)).toBe(count > 0);
});
