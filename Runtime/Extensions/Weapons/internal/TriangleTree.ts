import { Box3, Ray, Vector3 } from 'three';

/** How many triangles share a box, and how many boxes the next larger one. */
const fanout = 8;
/** Along each axis, when triangles are sorted by where they are. */
const cells = 1024;

/** Puts two zeros before each bit of a cell's number. */
function spreadBits(cell: number): number {
  let bits = 0;
  for (let bit = 1, place = 1; bit < cells; bit *= 2, place *= 8) if (cell & bit) bits += place;
  return bits;
}

/** In Morton order: triangles that are close to each other get close places. */
function sortByPlace(triangles: Float32Array): Float32Array {
  const count = triangles.length / 9;
  const { min, max } = new Box3().setFromArray(triangles);
  const size = max.sub(min);
  const places = new Float64Array(count);
  for (let index = 0; index < count; index++) {
    let place = 0;
    for (const [offset, axis] of (['x', 'y', 'z'] as const).entries()) {
      const share = (triangles[9 * index + offset]! - min[axis]) / size[axis];
      place += spreadBits(Math.min(cells - 1, Math.floor(cells * share))) * 2 ** offset;
    }
    places[index] = place * count + index;
  }
  places.sort();
  const sorted = new Float32Array(triangles.length);
  for (const [index, place] of places.entries()) {
    const at = 9 * (place % count);
    sorted.set(triangles.subarray(at, at + 9), 9 * index);
  }
  return sorted;
}

/** Makes a box, which is two corners, around each few triangles or smaller boxes. */
function wrap(corners: Float32Array, cornersInBox: number): Float32Array {
  const step = 3 * cornersInBox;
  const boxes = new Float32Array(6 * Math.ceil(corners.length / step));
  for (let box = 0, start = 0; box < boxes.length; box += 6, start += step) {
    boxes.fill(Infinity, box, box + 3).fill(-Infinity, box + 3, box + 6);
    for (let at = start; at < Math.min(start + step, corners.length); at++) {
      const least = box + (at % 3);
      boxes[least] = Math.min(boxes[least]!, corners[at]!);
      boxes[least + 3] = Math.max(boxes[least + 3]!, corners[at]!);
    }
  }
  return boxes;
}

/** Keeps a ray from testing all triangles of a model. */
export class TriangleTree {
  private readonly triangles: Float32Array;
  /** The smallest boxes first, and last a single one. */
  private readonly levels: Float32Array[];

  constructor(triangles: Float32Array) {
    this.triangles = sortByPlace(triangles);
    this.levels = [wrap(this.triangles, 3 * fanout)];
    while (this.levels.at(-1)!.length > 6) this.levels.push(wrap(this.levels.at(-1)!, 2 * fanout));
  }

  /** Finds the first triangle on a way: its corners, the share of the way until there, and whether it is met from behind. */
  findFirst(from: Vector3, way: Vector3, onlyFronts = false) {
    const { triangles, levels } = this;
    const ray = new Ray(from, way);
    const corners = [new Vector3(), new Vector3(), new Vector3()] as const;
    const point = new Vector3();
    const read = (at: number) => {
      for (const [index, corner] of corners.entries()) corner.fromArray(triangles, at + 3 * index);
      return corners;
    };
    let [closest, found] = [1, -1];

    const meets = (boxes: Float32Array, at: number): boolean => {
      let [enters, leaves] = [0, closest];
      for (let axis = 0; axis < 3; axis++) {
        const [start, length] = [from.getComponent(axis), way.getComponent(axis)];
        const one = (boxes[at + axis]! - start) / length;
        const other = (boxes[at + axis + 3]! - start) / length;
        // On its way along a side of the box, the ray is neither before nor behind it.
        if (Number.isNaN(one + other)) continue;
        enters = Math.max(enters, Math.min(one, other));
        leaves = Math.min(leaves, Math.max(one, other));
      }
      return enters <= leaves;
    };
    const search = (level: number, first: number): void => {
      const boxes = levels[level]!;
      for (let box = first; box < Math.min(first + fanout, boxes.length / 6); box++) {
        if (!meets(boxes, 6 * box)) continue;
        if (level > 0) {
          search(level - 1, fanout * box);
          continue;
        }
        for (let at = 9 * fanout * box; at < Math.min(9 * fanout * (box + 1), triangles.length); at += 9) {
          read(at);
          if (!ray.intersectTriangle(...corners, onlyFronts, point)) continue;
          const share = point.distanceTo(from) / way.length();
          if (share <= closest) [closest, found] = [share, at];
        }
      }
    };
    search(levels.length - 1, 0);
    if (found < 0) return null;
    const [a, b, c] = read(found);
    const isBack = b.clone().sub(a).cross(c.clone().sub(a)).dot(way) > 0;
    return { share: closest, corners, isBack };
  }
}
