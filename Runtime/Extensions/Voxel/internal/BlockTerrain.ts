/*
 * Adapts the voxel grid to the Terrain interface. Callers speak in scene units and the grid in
 * blocks, so the methods convert their input, let the grid or the helpers for aiming and
 * collisions work in blocks, and convert the result back. The class holds no state but the world,
 * so answers reflect the grid at the time of the call; onChanged tells callers when something they
 * derived from it is outdated.
 */
import type { Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import type { Area, Terrain } from '../../internal/Terrain';
import type { VoxelWorldRuntimeObject } from '../voxelworldruntimeobject';
import { findAim } from './aim';
import { axes, type Box, isSolid, type Triple } from './blocks';
import { moveBox } from './collisions';

/** In blocks. */
const longestRay = 256;

const toPoint = ([x, y, z]: readonly number[]): Vector3Like => ({ x: x!, y: y!, z: z! });

/** A voxel world as players, shots and navigation meshes see it. */
export class BlockTerrain implements Terrain {
  constructor(private readonly world: VoxelWorldRuntimeObject) {}

  getStep(): number {
    return this.world.getBlockSize();
  }

  /**
   * The ray is cut at 256 blocks even if reach is longer: with blocks of 50, a reach of 20000
   * would be 400 blocks and becomes 256, or 12800 units. The normal is the step from the hit block
   * to the cell in front of it, so block (4, 2, 7) and place (4, 2, 8) give (0, 0, 1). Without a
   * hit, the empty result of findAim is passed on.
   */
  castRay(from: Vector3Like, { x, y, z }: Vector3Like, reach: number) {
    const { world } = this;
    const size = world.getBlockSize();
    const origin = world.toBlocks(from.x, from.y, from.z);
    const hit = findAim(world.grid, origin, [x, y, z], Math.min(longestRay, reach / size), isSolid);
    return (
      hit && {
        distance: hit.distance * size,
        normal: toPoint(axes.map((axis) => hit.place[axis] - hit.block[axis])),
      }
    );
  }

  /**
   * Move and step height are divided by the block size and the allowed move is multiplied back, so
   * 25 units with blocks of 50 are tested as half a block.
   */
  limitMove(object: RuntimeObject3D, { x, y, z }: Vector3Like, stepHeight = 0): Vector3Like {
    const { world } = this;
    const size = world.getBlockSize();
    const moved = moveBox(
      world.grid,
      world.getBoxOf(object),
      [x / size, y / size, z / size],
      stepHeight / size,
    );
    return toPoint(moved.map((blocks) => blocks * size));
  }

  /**
   * Tests only the column under the object's centre, climbing from the feet to the first cell that
   * isn't solid. If that cell starts at 50 and the feet are at 20, the depth is 30.
   */
  getBuriedDepth(object: RuntimeObject3D, feet = object.getDrawableZ()): number {
    const { world } = this;
    const [x, y] = [world.toBlockX(object.getCenterXInScene()), world.toBlockY(object.getCenterYInScene())];
    // The 0.01 keeps feet that rounding put just below a block's top from counting as inside that
    // block. Feet below the world start at its floor.
    let z = Math.max(world.grid.getFloor(), world.toBlockZ(feet + 0.01));
    while (world.grid.isSolid(x, y, z)) z++;
    return Math.max(0, world.toSceneZ(z) - feet);
  }

  /**
   * Returns 18 numbers per horizontal face: two triangles of three points. Walls are left out.
   */
  getFlatFaces({ left, top, right, bottom }: Area): number[] {
    const { world } = this;
    const { grid } = world;
    const values: number[] = [];
    const addFace = ([x, y, z]: Triple, isFloor: boolean) => {
      // Swapping near and far for ceilings reverses the winding, so floor triangles face up and
      // ceiling triangles face down.
      const [near, far] = [world.toSceneY(isFloor ? y : y + 1), world.toSceneY(isFloor ? y + 1 : y)];
      const [from, to, level] = [world.toSceneX(x), world.toSceneX(x + 1), world.toSceneZ(z)];
      values.push(from, near, level, to, near, level, to, far, level);
      values.push(from, near, level, to, far, level, from, far, level);
    };
    for (let y = world.toBlockY(top); y <= world.toBlockY(bottom); y++)
      for (let x = world.toBlockX(left); x <= world.toBlockX(right); x++) {
        const column = grid.getColumn(x, y);
        // Starts at 1 because a face lies between a cell and the one below it, wherever exactly
        // one of the two is solid. The underside of the lowest cell and the top of the last
        // therefore yield none.
        for (let z = 1; z < column.length; z++) {
          const isFloor = isSolid(column[z - 1]!);
          if (isFloor !== isSolid(column[z]!)) addFace([x, y, grid.getFloor() + z], isFloor);
        }
      }
    return values;
  }

  /**
   * A null box is passed on as null. The maximum of a box is its last block, hence the + 1: a
   * change of block 3 alone reaches from the start of 3 to the start of 4. The listener is
   * wrapped, so only the returned function can unsubscribe it.
   */
  onChanged(listener: (area: Area | null) => void): () => void {
    const { world } = this;
    const onBlocksChanged = (box: Box | null) =>
      listener(
        box && {
          left: world.toSceneX(box.min[0]),
          top: world.toSceneY(box.min[1]),
          right: world.toSceneX(box.max[0] + 1),
          bottom: world.toSceneY(box.max[1] + 1),
        },
      );
    world.grid.listeners.add(onBlocksChanged);
    return () => void world.grid.listeners.delete(onBlocksChanged);
  }
}
