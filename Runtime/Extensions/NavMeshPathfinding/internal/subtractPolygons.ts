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

/** Where holes or cells of the grid start or end, and where sides bend or cross: within a row, all is straight. */
function findRows(holes: readonly Hole[], area: Area, grid: number): number[] {
  const heights = new Set([area.top, area.bottom]);
  for (let y = area.top + grid; y < area.bottom; y += grid) heights.add(y);
  const ends = holes.flatMap(({ left, right }) => [...left, ...right].flatMap(({ y, endY }) => [y, endY]));
  for (const y of [...ends, ...findCrossings(holes, area)])
    if (y > area.top && y < area.bottom) heights.add(Math.round(y));
  return [...heights].sort((a, b) => a - b);
}
/** What holes leave of a row between two sides, from left to right. */
function findGaps(holes: readonly Hole[], start: Side, end: Side, top: number, bottom: number): Gap[] {
  const middle = (top + bottom) / 2;
  const blocks: { left: Side; right: Side; from: number; to: number }[] = [];
  for (const hole of holes) {
    const left = findSide(hole.left, middle);
    const right = findSide(hole.right, middle);
    const from = xAt(left, middle);
    const to = xAt(right, middle);
    if (from < end.x && to > start.x) blocks.push({ left, right, from, to });
  }
  blocks.sort((a, b) => a.from - b.from);
  blocks.push({ left: end, right: end, from: end.x, to: end.x });
  const gaps: Gap[] = [];
  let [edge, reached] = [start, start.x];
  for (const { left, right, from, to } of blocks) {
    if (from - reached >= leastWidth) gaps.push({ left: edge, right: left, top, bottom });
    if (to > reached) [edge, reached] = [right, to];
  }
  return gaps;
}
/** At the upright lines of the grid that cross all of its height. */
function cut({ left, right, top, bottom }: Gap, area: Area, grid: number): Gap[] {
  const from = Math.max(xAt(left, top), xAt(left, bottom));
  const to = Math.min(xAt(right, top), xAt(right, bottom));
  const parts: Gap[] = [];
  let start = left;
  for (let x = area.left + grid; x < to; x += grid) {
    if (x <= from) continue;
    const line = { x, y: top, endX: x, endY: bottom };
    parts.push({ left: start, right: line, top, bottom });
    start = line;
  }
  return [...parts, { left: start, right, top, bottom }];
}
function toPiece({ left, right, top, bottom }: Gap, area: Area): Polygon {
  const [startAbove, startBelow, endAbove, endBelow] = [left, right].flatMap((side) =>
    [top, bottom].map((y) => clamp(Math.round(xAt(side, y)), area.left, area.right)),
  ) as [number, number, number, number];
  const corners: Polygon = [
    [startAbove, top],
    [startBelow, bottom],
    // Sides that meet can cross within a row, by rounding.
    [Math.max(startBelow, endBelow), bottom],
    [Math.max(startAbove, endAbove), top],
  ];
  return corners.filter(([x, y], index) => {
    const [nextX, nextY] = corners[(index + 1) % 4]!;
    return x !== nextX || y !== nextY;
  });
}

/**
 * What is left of an area without these polygons: convex pieces with a flat top and bottom, none larger than a cell of
 * the grid. All is in whole numbers, so that neighbors have the same corners.
 */
export function subtractPolygons(area: Area, polygons: readonly Polygon[], grid = Infinity): Polygon[] {
  const holes = polygons
    .map(toHole)
    .filter(({ top, bottom }) => top < bottom && top < area.bottom && bottom > area.top)
    .sort((a, b) => a.top - b.top);
  const [start, end] = [area.left, area.right].map(
    (x): Side => ({ x, y: area.top, endX: x, endY: area.bottom }),
  ) as [Side, Side];
  const done: Gap[] = [];
  let open: Gap[] = [];
  let started = 0;
  let crossed: Hole[] = [];
  const rows = findRows(holes, area, grid);
  for (const [index, bottom] of rows.slice(1).entries()) {
    const top = rows[index]!;
    const middle = (top + bottom) / 2;
    while (started < holes.length && holes[started]!.top < middle) crossed.push(holes[started++]!);
    crossed = crossed.filter((hole) => hole.bottom > middle);
    // Pieces go on from row to row.
    const next = findGaps(crossed, start, end, top, bottom).map((gap) => {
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
  return [...done, ...open].flatMap((gap) => cut(gap, area, grid)).map((gap) => toPiece(gap, area));
}
