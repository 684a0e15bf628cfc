import { type Layer, toRadians } from '@runtime/engine';
import { Euler, Vector3 } from 'three';
import { axes, blockIds, isPlant, type Triple } from './blocks';
import type { VoxelGrid } from './VoxelGrid';

export interface Aim {
  block: Triple;
  /** Where a new block goes: in front of the aimed face, or in place of a plant. */
  place: Triple;
  id: number;
  /** In blocks. */
  distance: number;
}

/** The ray through the center of the screen or through the cursor, in scene coordinates. */
export function getCameraRay(layer: Layer, usesCursor: boolean): { origin: Triple; direction: Triple } {
  const game = layer.container.getGame();
  const { rotationX, rotationY, fieldOfView } = layer.camera3D;
  const [width, height] = [game.getResolutionWidth(), game.getResolutionHeight()];
  // In half heights of the screen.
  const onScreen = usesCursor
    ? new Vector3(2 * game.input.getCursorX() - width, height - 2 * game.input.getCursorY()).divideScalar(
        height,
      )
    : new Vector3();
  const offset = new Vector3();
  const direction = new Vector3(0, 0, -1);
  if (layer.data.cameraType === 'orthographic') offset.addScaledVector(onScreen, layer.getCameraHeight() / 2);
  else direction.addScaledVector(onScreen, Math.tan(toRadians(fieldOfView / 2))).normalize();

  // The camera has Y going up.
  const turn = new Euler(
    toRadians(rotationX),
    toRadians(rotationY),
    -toRadians(layer.getCameraRotation()),
    'ZYX',
  );
  offset.applyEuler(turn);
  direction.applyEuler(turn);
  return {
    origin: [layer.getCameraX() + offset.x, layer.getCameraY() - offset.y, layer.getCameraZ() + offset.z],
    direction: [direction.x, -direction.y, direction.z],
  };
}

const isAimable = (id: number) => id !== blockIds.air && id !== blockIds.water;

/** Walks the grid block by block. The block that holds the origin doesn't count. */
export function findAim(
  grid: VoxelGrid,
  origin: Triple,
  direction: Triple,
  reach: number,
  stops = isAimable,
): Aim | null {
  const block = origin.map(Math.floor) as Triple;
  const crossings = axes.map((axis) =>
    direction[axis] === 0
      ? Number.POSITIVE_INFINITY
      : (block[axis] + Number(direction[axis] > 0) - origin[axis]) / direction[axis],
  ) as Triple;
  for (;;) {
    const distance = Math.min(...crossings);
    if (!(distance <= reach)) return null;
    const axis = axes.find((each) => crossings[each] === distance)!;
    const before: Triple = [...block];
    block[axis] += Math.sign(direction[axis]);
    crossings[axis] += 1 / Math.abs(direction[axis]);
    const id = grid.get(...block);
    if (stops(id)) return { block, place: isPlant(id) ? block : before, id, distance };
  }
}
