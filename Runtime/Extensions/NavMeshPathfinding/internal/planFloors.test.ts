import { expect, test } from 'vitest';
import { type Prism, planFloors } from './planFloors';
import { getDoubleArea, isInside, type Polygon } from './subtractPolygons';

const size = 2 ** 15;
const area = { left: 0, top: 0, right: size, bottom: size };
const ground: Prism = {
  outline: [
    [-size, -size],
    [2 * size, -size],
    [2 * size, 2 * size],
    [-size, 2 * size],
  ],
  ...{ bottom: 0, top: 0, isFloor: true },
};

function getDistance(outline: Polygon, x: number, y: number): number {
  if (getDoubleArea(outline) !== 0 && isInside(outline, x, y)) return 0;
  const distances = outline.map(([fromX, fromY], index) => {
    const [toX, toY] = outline[(index + 1) % outline.length]!;
    const [wayX, wayY] = [toX - fromX, toY - fromY];
    const share = ((x - fromX) * wayX + (y - fromY) * wayY) / (wayX * wayX + wayY * wayY || 1);
    const along = Math.min(1, Math.max(0, share));
    return Math.hypot(fromX + along * wayX - x, fromY + along * wayY - y);
  });
  return Math.min(...distances);
}

test('around outlines of any kind, convex pieces cover just where a walker fits', () => {
  let seed = 1;
  const random = (below = 1) => {
    seed = (seed * 16807) % 2147483647;
    return (seed / 2147483647) * below;
  };
  /** Lines and boxes, regular and flat polygons, in either direction, and with a corner twice. */
  function makeOutline(): Polygon {
    const [x, y, width, height] = [random(size), random(size), random(7000), random(7000)];
    const corners = 2 + Math.floor(random(7));
    const turn = random() < 0.5 ? Math.PI / 4 : random(6);
    const outline = Array.from({ length: corners }, (_, index) => {
      const angle = turn + (2 * Math.PI * index) / corners;
      return [Math.round(x + width * Math.cos(angle)), Math.round(y + height * Math.sin(angle))] as const;
    });
    if (random() < 0.5) outline.reverse();
    return random() < 0.2 ? [...outline, outline[0]!] : outline;
  }

  for (let level = 0; level < 300; level++) {
    const radius = random(2000);
    const outlines = Array.from({ length: Math.floor(random(10)) }, makeOutline);
    // An object without an extent, like a sprite without an image, is in nobody's way.
    const point = Array.from({ length: 4 }, () => [99, 99] as const);
    const walls = [...outlines, point].map((outline) => ({ outline, bottom: 0, top: 170, isFloor: false }));
    const pieces = planFloors(area, [ground, ...walls], { radius, height: 150, climb: 20 });
    for (const { corners } of pieces) {
      const turns = corners.map((_, index) =>
        getDoubleArea([0, 1, 2].map((next) => corners[(index + next) % corners.length]!)),
      );
      // Detour's polygons turn in one direction. Rounding can bend an edge by a unit or two.
      expect([Math.min(...turns) < 0, Math.max(...turns) < 2 * size]).toEqual([true, true]);
    }
    for (let sample = 0; sample < 30; sample++) {
      const [x, y] = [random(size), random(size)];
      const distance = Math.min(...outlines.map((outline) => getDistance(outline, x, y)));
      // Corners are cut straight.
      if (Math.abs(distance - 1.2 * radius) <= 0.25 * radius + 10) continue;
      expect([level, pieces.some(({ corners }) => isInside(corners, x, y))]).toEqual([
        level,
        distance > radius,
      ]);
    }
  }
});
