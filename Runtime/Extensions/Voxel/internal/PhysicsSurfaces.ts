import { type Axis, axes, type Box, blockIds, isSolid, type Triple } from './blocks';
import type { VoxelGrid } from './VoxelGrid';

/** In blocks. Pieces are small, because the physics engine builds a changed one within the frame. */
const pieceSize = 4;
/** More than a body moves in a frame. */
const margin = 3;
/** Only this much around the center of a larger body collides. */
const largestBody = 48;

interface Piece {
  corner: Triple;
  /** Its blocks and those that touch it. */
  solids: Uint8Array;
  triangles: Float32Array;
  isOutdated: boolean;
}

/** The faces of the solid blocks around moving bodies, as triangles. */
export class PhysicsSurfaces {
  private pieces = new Map<string, Piece>();
  private placement = '';

  constructor(private readonly grid: VoxelGrid) {
    grid.listeners.add((box) => {
      for (const piece of this.pieces.values())
        piece.isOutdated ||=
          !box ||
          axes.every(
            (axis) =>
              box.min[axis] <= piece.corner[axis] + pieceSize && box.max[axis] >= piece.corner[axis] - 1,
          );
    });
  }

  /** In pixels from `center`. A piece that didn't change stays the same array. */
  getAround(bodies: readonly Box[], blockSize: number, center: Triple): Float32Array[] {
    const placement = `${blockSize} ${center}`;
    const known = placement === this.placement ? this.pieces : null;
    this.placement = placement;
    this.pieces = new Map();
    for (const { min, max } of bodies) {
      // Whichever way the body is turned.
      const radius =
        margin + Math.min(largestBody, Math.hypot(...axes.map((axis) => max[axis] - min[axis]))) / 2;
      const middle = axes.map((axis) => (min[axis] + max[axis]) / 2);
      if (!middle.every((value) => Math.abs(value) < 2 ** 31)) continue;
      const from = middle.map((value) => Math.floor((value - radius) / pieceSize) * pieceSize) as Triple;
      const to = middle.map((value) => value + radius) as Triple;
      for (let z = from[2]; z <= to[2]; z += pieceSize)
        for (let y = from[1]; y <= to[1]; y += pieceSize)
          for (let x = from[0]; x <= to[0]; x += pieceSize) {
            const key = `${x} ${y} ${z}`;
            if (this.pieces.has(key)) continue;
            const old = known?.get(key);
            this.pieces.set(
              key,
              old?.isOutdated === false ? old : this.makePiece([x, y, z], blockSize, center, old),
            );
          }
    }
    return [...this.pieces.values()].map(({ triangles }) => triangles).filter(({ length }) => length > 0);
  }

  private makePiece(corner: Triple, blockSize: number, center: Triple, old?: Piece): Piece {
    const side = pieceSize + 2;
    const steps = [1, side, side * side] as const;
    const toBlock = (index: number) =>
      axes.map((axis) => corner[axis] - 1 + (Math.floor(index / steps[axis]) % side)) as Triple;
    const solids = new Uint8Array(side ** 3);
    const bottom = corner[2] - 1 - this.grid.getFloor();
    for (let y = 0; y < side; y++)
      for (let x = 0; x < side; x++) {
        const column = this.grid.getColumn(corner[0] - 1 + x, corner[1] - 1 + y);
        for (let z = 0; z < side; z++)
          solids[(z * side + y) * side + x] = Number(
            isSolid(column[Math.max(0, bottom + z)] ?? blockIds.air),
          );
      }
    // Many edits change nothing here, like a wall that is painted: the engine can keep its shape.
    if (old?.solids.every((value, index) => value === solids[index])) return { ...old, isOutdated: false };

    const values: number[] = [];
    for (let z = 1; z <= pieceSize; z++)
      for (let y = 1; y <= pieceSize; y++)
        for (let x = 1; x <= pieceSize; x++) {
          const index = (z * side + y) * side + x;
          if (!solids[index]) continue;
          for (const axis of axes)
            for (const sign of [1, -1])
              if (!solids[index + sign * steps[axis]]) addFace(values, toBlock(index), axis, sign);
        }
    return {
      corner,
      solids,
      isOutdated: false,
      triangles: new Float32Array(values.map((value, index) => value * blockSize - center[index % 3]!)),
    };
  }
}

const triangleCorners = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 0],
  [1, 1],
  [0, 1],
] as const;

/** Counter-clockwise, seen from outside. */
function addFace(values: number[], block: Triple, axis: Axis, sign: number): void {
  for (const [u, v] of triangleCorners) {
    const point: Triple = [...block];
    point[axis] += Math.max(0, sign);
    point[((axis + 1) % 3) as Axis] += sign > 0 ? u : v;
    point[((axis + 2) % 3) as Axis] += sign > 0 ? v : u;
    values.push(...point);
  }
}
