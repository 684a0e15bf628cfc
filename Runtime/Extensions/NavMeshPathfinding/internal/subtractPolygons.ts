import { clamp } from '@runtime/engine';
import type { Area } from '../../internal/Terrain';

export type Corner = readonly [x: number, y: number];
/** Convex, with its corners in either direction. */
export type Polygon = readonly Corner[];

/** From its top down. */
interface Side {
  x: number;
  y: number;
  endX: number;
  endY: number;
}
interface Hole {
  top: number;
  bottom: number;
  left: Side[];
  right: Side[];
}
interface Block {
  left: Side;
  right: Side;
  from: number;
  to: number;
}
interface Gap {
  left: Side;
  right: Side;
  top: number;
  bottom: number;
}

/** What is narrower than that comes from rounding. */
const leastWidth = 4;

const xAt = ({ x, y, endX, endY }: Side, at: number): number =>
  x === endX ? x : x + ((endX - x) * (at - y)) / (endY - y);
function findSide(sides: readonly Side[], at: number): Side {
  for (const side of sides) if (side.y <= at && side.endY >= at) return side;
  return sides[0]!;
}
/** Whether one side goes on where the other ends. */
const isStraight = (one: Side, other: Side, from: number, to: number): boolean =>
  one === other ||
  (Math.abs(xAt(one, from) - xAt(other, from)) < 1 && Math.abs(xAt(one, to) - xAt(other, to)) < 1);

export const toPolygon = ({ left, top, right, bottom }: Area): Polygon => [
  [left, top],
  [right, top],
  [right, bottom],
  [left, bottom],
];
export function getDoubleArea(polygon: Polygon): number {
  let sum = 0;
  let [lastX, lastY] = polygon.at(-1) ?? [0, 0];
  for (const [x, y] of polygon) {
    sum += lastX * y - x * lastY;
    [lastX, lastY] = [x, y];
  }
  return sum;
}

export function isInside(polygon: Polygon, x: number, y: number): boolean {
  const turns = polygon.map(([fromX, fromY], index) => {
    const [toX, toY] = polygon[(index + 1) % polygon.length]!;
    return (toX - fromX) * (y - fromY) - (toY - fromY) * (x - fromX);
  });
  return turns.every((turn) => turn >= 0) || turns.every((turn) => turn <= 0);
}

function toHole(polygon: Polygon): Hole {
  const isTurned = getDoubleArea(polygon) < 0;
  const hole: Hole = { top: Infinity, bottom: -Infinity, left: [], right: [] };
  let [x, y] = polygon.at(-1) ?? [0, 0];
  for (const [endX, endY] of polygon) {
    hole.top = Math.min(hole.top, endY);
    hole.bottom = Math.max(hole.bottom, endY);
    if (y < endY) hole[isTurned ? 'left' : 'right'].push({ x, y, endX, endY });
    if (y > endY) hole[isTurned ? 'right' : 'left'].push({ x: endX, y: endY, endX: x, endY: y });
    [x, y] = [endX, endY];
  }
  return hole;
}

/** Where sides cross, the order of the holes changes. Upright ones never do. */
function findCrossings(holes: readonly Hole[], { left, right }: Area): number[] {
  const crossings: number[] = [];
  const sides = holes.flatMap((hole) => [...hole.left, ...hole.right]);
  if (sides.every(({ x, endX }) => x === endX)) return crossings;
  for (const x of [left, right]) sides.push({ x, y: -Infinity, endX: x, endY: Infinity });
  sides.sort((a, b) => a.y - b.y);
  for (const [index, one] of sides.entries())
    for (let next = index + 1; next < sides.length; next++) {
      const other = sides[next]!;
      if (other.y >= one.endY) break;
      if (Math.max(one.x, one.endX) <= Math.min(other.x, other.endX)) continue;
      if (Math.min(one.x, one.endX) >= Math.max(other.x, other.endX)) continue;
      const to = Math.min(one.endY, other.endY);
      const before = xAt(one, other.y) - xAt(other, other.y);
      const after = xAt(one, to) - xAt(other, to);
      if (before * after < 0) crossings.push(other.y + ((to - other.y) * before) / (before - after));
    }
  return crossings;
}

/**
 * What is left of an area without these polygons: convex pieces with a flat top and bottom. All is in whole numbers, so
 * that neighbors have the same corners.
 */
export function subtractPolygons(area: Area, polygons: readonly Polygon[], grid = Infinity): Polygon[] {
  const holes = polygons
    .map(toHole)
    .filter(({ top, bottom }) => top < bottom && top < area.bottom && bottom > area.top)
    .sort((a, b) => a.top - b.top);
  const heights = new Set([area.top, area.bottom]);
  for (let y = area.top + grid; y < area.bottom; y += grid) heights.add(y);
  const addHeight = (y: number) => {
    if (y > area.top && y < area.bottom) heights.add(Math.round(y));
  };
  for (const hole of holes)
    for (const { y, endY } of [...hole.left, ...hole.right]) [y, endY].forEach(addHeight);
  for (const y of findCrossings(holes, area)) addHeight(y);

  const [leftmost, rightmost] = [area.left, area.right].map(
    (x): Side => ({ x, y: area.top, endX: x, endY: area.bottom }),
  ) as [Side, Side];
  const done: Gap[] = [];
  let open: Gap[] = [];
  let started = 0;
  let crossed: Hole[] = [];
  const rows = [...heights].sort((a, b) => a - b);
  for (const [index, bottom] of rows.entries()) {
    const top = rows[index - 1];
    if (top === undefined) continue;
    const middle = (top + bottom) / 2;
    while (started < holes.length && holes[started]!.top < middle) crossed.push(holes[started++]!);
    crossed = crossed.filter((hole) => hole.bottom > middle);
    const blocks: Block[] = [];
    for (const hole of crossed) {
      const left = findSide(hole.left, middle);
      const right = findSide(hole.right, middle);
      const block = { left, right, from: xAt(left, middle), to: xAt(right, middle) };
      if (block.from < area.right && block.to > area.left) blocks.push(block);
    }
    blocks.sort((a, b) => a.from - b.from);
    blocks.push({ left: rightmost, right: rightmost, from: area.right, to: area.right });
    const gaps: Gap[] = [];
    let [edge, reached] = [leftmost, area.left];
    for (const { left, right, from, to } of blocks) {
      if (Math.min(from, area.right) - reached >= leastWidth)
        gaps.push({ left: edge, right: from < area.right ? left : rightmost, top, bottom });
      if (to > reached) [edge, reached] = [right, to];
    }
    // Pieces go on from row to row.
    const next = gaps.map((gap) => {
      const above = open.find(
        (each) =>
          isStraight(each.left, gap.left, top, bottom) && isStraight(each.right, gap.right, top, bottom),
      );
      if (above) above.bottom = bottom;
      return above ?? gap;
    });
    for (const gap of open) if (!next.includes(gap)) done.push(gap);
    open = next;
    if ((bottom - area.top) % grid === 0) {
      done.push(...open);
      open = [];
    }
  }
  const cut = ({ left, right, top, bottom }: Gap): Gap[] => {
    const from = Math.max(xAt(left, top), xAt(left, bottom));
    const to = Math.min(xAt(right, top), xAt(right, bottom));
    const parts: Gap[] = [];
    let start = left;
    for (let x = area.left + grid; x < to; x += grid) {
      if (x <= from) continue;
      const middle = { x, y: top, endX: x, endY: bottom };
      parts.push({ left: start, right: middle, top, bottom });
      start = middle;
    }
    return [...parts, { left: start, right, top, bottom }];
  };
  const toCorner = (side: Side, y: number): Corner => [
    clamp(Math.round(xAt(side, y)), area.left, area.right),
    y,
  ];
  return [...done, ...open].flatMap(cut).map(({ left, right, top, bottom }) => {
    const [above, below] = [toCorner(left, top), toCorner(left, bottom)];
    // Sides that meet can cross within a row, by rounding.
    const [endBelow, endAbove] = [bottom, top].map(
      (y, index): Corner => [Math.max(toCorner(right, y)[0], [below, above][index]![0]), y],
    ) as [Corner, Corner];
    const corners = [above, below, endBelow, endAbove];
    return corners.filter(([x, y], index) => {
      const [nextX, nextY] = corners[(index + 1) % 4]!;
      return x !== nextX || y !== nextY;
    });
  });
}
