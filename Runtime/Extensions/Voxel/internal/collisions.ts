import { type Axis, axes, type Box, type Triple } from './blocks';
import type { VoxelGrid } from './VoxelGrid';

/** Boxes that overlap by less only touch. In blocks, like everything here. */
const slack = 1e-4;
/** A block this near is touched. */
const contact = 0.02;
/** Bounds the work of one call. */
const longestMove = 256;
const largestBox = 64;

function shift({ min, max }: Box, axis: Axis, distance: number): Box {
  const moved: Box = { min: [...min], max: [...max] };
  moved.min[axis] += distance;
  moved.max[axis] += distance;
  return moved;
}

function isLayerBlocked(grid: VoxelGrid, { min, max }: Box, axis: Axis, layer: number): boolean {
  const from = min.map((value) => Math.floor(value + slack)) as Triple;
  const to = axes.map((each) => Math.max(from[each], Math.floor(max[each] - slack))) as Triple;
  from[axis] = to[axis] = layer;
  for (let z = from[2]; z <= to[2]; z++)
    for (let y = from[1]; y <= to[1]; y++)
      for (let x = from[0]; x <= to[0]; x++) if (grid.isSolid(x, y, z)) return true;
  return false;
}

/** How far a box gets along an axis. Blocks that it is inside of already don't hold it. */
function sweep(grid: VoxelGrid, box: Box, axis: Axis, wanted: number): number {
  const isMeasurable = axes.every(
    (each) => box.max[each] - box.min[each] <= largestBox && Math.abs(box.min[each]) < 2 ** 31,
  );
  if (!isMeasurable || !wanted) return 0;
  const sign = Math.sign(wanted);
  const length = Math.min(Math.abs(wanted), longestMove);
  // Mirrored, so that the box always moves toward higher values.
  const front = sign > 0 ? box.max[axis] : -box.min[axis];
  for (let face = Math.ceil(front - slack); face < front + length; face++)
    if (isLayerBlocked(grid, box, axis, sign > 0 ? face : -face - 1)) return sign * (face - front);
  return sign * length;
}

export const isTouching = (grid: VoxelGrid, box: Box, side: 'below' | 'above'): boolean =>
  [...box.min, ...box.max].every(Number.isFinite) &&
  Math.abs(sweep(grid, box, 2, side === 'below' ? -contact : contact)) < contact;

/** Returns how far the box moves: it slides along walls and, from the ground, climbs steps up to `stepHeight`. */
export function moveBox(grid: VoxelGrid, start: Box, [x, y, z]: Triple, stepHeight: number): Triple {
  const slide = (box: Box, axis: Axis, distance: number) =>
    shift(box, axis, sweep(grid, box, axis, distance));
  const walk = (box: Box) => slide(slide(box, 0, x), 1, y);
  const getProgress = ({ min }: Box) => Math.hypot(min[0] - start.min[0], min[1] - start.min[1]);

  let box = walk(start);
  if (stepHeight > 0 && getProgress(box) < Math.hypot(x, y) - slack && isTouching(grid, start, 'below')) {
    const raised = walk(slide(start, 2, stepHeight));
    if (getProgress(raised) > getProgress(box) + slack) box = slide(raised, 2, start.min[2] - raised.min[2]);
  }
  const { min } = slide(box, 2, z);
  return axes.map((axis) => min[axis] - start.min[axis] || 0) as Triple;
}

export const overlapsBlock = ({ min, max }: Box, block: Triple): boolean =>
  axes.every((axis) => min[axis] + slack < block[axis] + 1 && max[axis] - slack > block[axis]);
