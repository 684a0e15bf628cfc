import type { Area } from '../../internal/Terrain';
import { type Corner, getDoubleArea, type Polygon, subtractPolygons, toPolygon } from './subtractPolygons';

/** Something upright, with the same outline at every height. */
export interface Prism {
  outline: Polygon;
  bottom: number;
  top: number;
  /** Whether one can walk on its top. */
  isFloor: boolean;
}
export interface FloorPiece {
  corners: Polygon;
  z: number;
  /** By the corner that they start at: the number of the piece behind this edge, or the side of the area, or nothing. */
  neighbors: (number | keyof Area | null)[];
}
interface Walker {
  radius: number;
  height: number;
  climb: number;
}

const mostCorners = 6;
const sides = ['left', 'top', 'right', 'bottom'] as const;

/** Corners become points, and those that turn sharply are cut, so that none is much farther away than the radius. */
export function inflate(outline: Polygon, radius: number): Polygon {
  const isTurned = getDoubleArea(outline) < 0;
  const corners = [...(isTurned ? [...outline].reverse() : outline)].filter(([x, y], index, all) => {
    const [nextX, nextY] = all[(index + 1) % all.length]!;
    return x !== nextX || y !== nextY;
  });
  const angles = corners.map(([x, y], index) => {
    const [nextX, nextY] = corners[(index + 1) % corners.length]!;
    return Math.atan2(nextY - y, nextX - x) - Math.PI / 2;
  });
  return corners.flatMap(([x, y], index) => {
    const from = angles.at(index - 1)!;
    const turn = (angles[index]! - from + 4 * Math.PI) % (2 * Math.PI);
    const cuts = Math.max(1, Math.ceil(turn / (Math.PI / 2) - 1e-6));
    const reach = radius / Math.cos(turn / cuts / 2);
    return Array.from({ length: cuts }, (_, cut) => {
      const angle = from + ((cut + 0.5) * turn) / cuts;
      return [x + reach * Math.cos(angle), y + reach * Math.sin(angle)] as const;
    });
  });
}

/** Walls of many tiles have far fewer outlines than tiles. */
function joinRectangles(polygons: readonly Polygon[]): Polygon[] {
  const rectangles: Area[] = [];
  const others: Polygon[] = [];
  for (const polygon of polygons) {
    const [xs, ys] = [0, 1].map((axis) => polygon.map((corner) => corner[axis]!)) as [number[], number[]];
    const area = {
      left: Math.min(...xs),
      top: Math.min(...ys),
      right: Math.max(...xs),
      bottom: Math.max(...ys),
    };
    const isUpright = polygon.every(
      ([x, y]) => (x === area.left || x === area.right) && (y === area.top || y === area.bottom),
    );
    if (isUpright && polygon.length === 4) rectangles.push(area);
    else others.push(polygon);
  }
  const join = (areas: Area[], start: 'left' | 'top', end: 'right' | 'bottom', ...same: (keyof Area)[]) => {
    const joined: Area[] = [];
    areas.sort((a, b) => a[same[0]!] - b[same[0]!] || a[same[1]!] - b[same[1]!] || a[start] - b[start]);
    for (const area of areas) {
      const last = joined.at(-1);
      if (last && same.every((side) => last[side] === area[side]) && area[start] <= last[end])
        last[end] = Math.max(last[end], area[end]);
      else joined.push({ ...area });
    }
    return joined;
  };
  const rows = join(rectangles, 'left', 'right', 'top', 'bottom');
  return [...others, ...join(rows, 'top', 'bottom', 'left', 'right').map(toPolygon)];
}

/** Neighbors have to share whole edges, so each gets the corners of the others on its own. */
function addCorners(pieces: readonly Polygon[], hasSteps: boolean): Polygon[] {
  const rows = new Map<number, Set<number>>();
  for (const piece of pieces) for (const [x, y] of piece) rows.set(y, (rows.get(y) ?? new Set()).add(x));
  const sorted = new Map([...rows].map(([y, row]) => [y, [...row].sort((a, b) => a - b)]));
  return pieces.map((piece) =>
    piece.flatMap(([x, y], index) => {
      const [endX, endY] = piece[(index + 1) % piece.length]!;
      const between: [number, number][] = [];
      if (y === endY) {
        for (const each of sorted.get(y)!) if ((each - x) * (each - endX) < 0) between.push([each, y]);
      } else if (hasSteps) {
        for (const [row, xs] of sorted) {
          if ((row - y) * (row - endY) >= 0) continue;
          const at = x + ((endX - x) * (row - y)) / (endY - y);
          for (const each of xs) if (Math.abs(each - at) < 1) between.push([each, row]);
        }
      }
      const getDistance = (corner: Corner) => Math.abs(corner[0] - x) + Math.abs(corner[1] - y);
      return [[x, y] as const, ...between.sort((a, b) => getDistance(a) - getDistance(b))];
    }),
  );
}

function split(piece: Polygon): Polygon[] {
  if (piece.length <= mostCorners) return [piece];
  const half = piece.length >> 1;
  let best: Polygon[] = [];
  let most = 0;
  for (let start = 0; start < piece.length; start++) {
    const turned = [...piece.slice(start), ...piece.slice(0, start)];
    const halves: Polygon[] = [turned.slice(0, half + 1), [...turned.slice(half), turned[0]!]];
    const least = Math.min(...halves.map((each) => Math.abs(getDoubleArea(each))));
    if (least <= most) continue;
    best = halves;
    most = least;
  }
  return best.flatMap(split);
}

/**
 * Where the center of a walker can be within an area, to the pixel: a raster would close ways that are only little wider
 * than it. The area and the outlines are in whole numbers, and the radius in the same unit.
 */
export function planFloors(
  area: Area,
  prisms: readonly Prism[],
  { radius, height, climb }: Walker,
): FloorPiece[] {
  const wide = {
    left: area.left - 2 * radius,
    top: area.top - 2 * radius,
    right: area.right + 2 * radius,
    bottom: area.bottom + 2 * radius,
  };
  const tops = new Set(prisms.filter(({ isFloor }) => isFloor).map(({ top }) => top));
  const isLow = ({ top }: Prism) => [...tops].some((floor) => top > floor && top <= floor + climb);
  const floors = prisms.filter((prism) => prism.isFloor || isLow(prism));
  const levels = [...new Set(floors.map(({ top }) => top))].sort((a, b) => a - b);
  const outlinesOf = (some: readonly Prism[]) => joinRectangles(some.map(({ outline }) => outline));

  const pieces: FloorPiece[] = [];
  let first = 0;
  for (const [index, level] of levels.entries()) {
    // Levels that can be reached from each other by steps belong together.
    if (index + 1 < levels.length && levels[index + 1]! <= level + climb) continue;
    const group = levels.slice(first, index + 1);
    first = index + 1;
    const found = group.flatMap((z) => {
      const near = floors.filter(({ top }) => Math.abs(top - z) <= climb);
      const own = near.filter(({ top }) => top === z);
      const walls = prisms.filter(({ top, bottom }) => top > z + climb && bottom < z + height);
      const steps = near.filter(({ top }) => top > z);
      const holes: Polygon[] = [...subtractPolygons(wide, outlinesOf(near)), ...outlinesOf(walls)].map(
        (outline) => inflate(outline, radius).map(([x, y]) => [Math.round(x), Math.round(y)] as const),
      );
      holes.push(...outlinesOf(steps));
      if (own.length < near.length) holes.push(...subtractPolygons(wide, outlinesOf(own)));
      return subtractPolygons(area, holes, (area.right - area.left) / 4).map((corners) => ({ corners, z }));
    });
    const hasSteps = group.length > 1;
    const cornered = addCorners(
      found.map(({ corners }) => corners),
      hasSteps,
    );
    for (const [number, corners] of cornered.entries())
      for (const part of split(corners)) pieces.push({ corners: part, z: found[number]!.z, neighbors: [] });
  }
  link(pieces, area, climb);
  return pieces;
}

function link(pieces: readonly FloorPiece[], area: Area, climb: number): void {
  const numbers = new Map<number, number>();
  const numbered = pieces.map(({ corners }) =>
    corners.map(([x, y]) => {
      const place = x * 2 ** 16 + y;
      const number = numbers.get(place) ?? numbers.size;
      numbers.set(place, number);
      return number;
    }),
  );
  const edges = new Map<number, number[]>();
  for (const [piece, corners] of numbered.entries())
    for (const [index, from] of corners.entries()) {
      const edge = from * 2 ** 16 + corners[(index + 1) % corners.length]!;
      if (!edges.get(edge)?.push(piece)) edges.set(edge, [piece]);
    }
  const findSide = (one: Corner, other: Corner) =>
    sides.find((side, index) => one[index % 2] === area[side] && other[index % 2] === area[side]) ?? null;
  for (const [piece, { corners, z, neighbors }] of pieces.entries())
    for (const [index, from] of numbered[piece]!.entries()) {
      const next = (index + 1) % corners.length;
      let nearest: number | null = null;
      for (const other of edges.get(numbered[piece]![next]! * 2 ** 16 + from) ?? []) {
        const rise = Math.abs(pieces[other]!.z - z);
        if (rise <= climb && !(nearest !== null && rise >= Math.abs(pieces[nearest]!.z - z))) nearest = other;
      }
      neighbors.push(nearest ?? findSide(corners[index]!, corners[next]!));
    }
}
