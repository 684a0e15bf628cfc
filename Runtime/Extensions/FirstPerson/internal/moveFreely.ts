import type { FloorWatch, RuntimeObject } from '@runtime/engine';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { is3D } from '../../internal/objectKinds';
import { getTerrain } from '../../internal/Terrain';
import type {
  CharacterMove,
  CharacterPilot,
} from '../../Physics3DBehavior/PhysicsCharacter3DRuntimeBehavior';

/** What came of the last step, and where the floor was then. */
export interface LastStep extends Pick<CharacterMove, 'isOnFloor' | 'floor'> {
  floorAt: { x: number; y: number } | null;
  watches: Record<'x' | 'y', FloorWatch>;
}

/**
 * Without physics, only terrain stops a player. It stands on that, on the highest box below it, or else at `groundZ`.
 * Floors that move carry it along.
 */
export function moveFreely(
  player: RuntimeObject3D,
  pilot: CharacterPilot,
  groundZ: number,
  last: LastStep,
  seconds: number,
): CharacterMove {
  const planned = pilot.plan(seconds);
  const reach = last.isOnFloor ? Math.max(0, pilot.getStepHeight()) : 0;
  const objects = player.container.getAllInstances();
  const ground = objects.find(getTerrain);
  const terrain = ground && getTerrain(ground);

  // Terrain is generated, so nobody knows in the editor how high to put a player.
  if (terrain) player.setZ(player.getZ() + terrain.getBuriedDepth(player));
  const move = (x: number, y: number) => {
    const moved = terrain?.limitMove(player, { x, y, z: 0 }, reach) ?? { x, y, z: 0 };
    player.setPosition(player.x + moved.x, player.y + moved.y);
    player.setZ(player.getZ() + moved.z);
    return moved;
  };
  const size = Math.min(player.getWidth(), player.getHeight());
  const [carryX, carryY] = (['x', 'y'] as const).map((axis) => {
    const floorMoved =
      last.isOnFloor && last.floor && last.floorAt ? last.floor[axis] - last.floorAt[axis] : null;
    last.watches[axis].update(player[axis], floorMoved);
    return last.watches[axis].getCarry(floorMoved ?? 0, size);
  });
  if (carryX || carryY) move(carryX!, carryY!);
  const startZ = player.getDrawableZ();
  const walked = move(planned.x * seconds, planned.y * seconds);
  last.watches.x.walked = walked.x;
  last.watches.y.walked = walked.y;
  const [x, y, feet] = [player.getCenterXInScene(), player.getCenterYInScene(), player.getDrawableZ()];
  const limitRise = (z: number) => terrain?.limitMove(player, { x: 0, y: 0, z }).z ?? z;

  let floor: RuntimeObject | null = null;
  let floorZ = Number.NEGATIVE_INFINITY;
  // A pixel farther than it can get in this frame.
  const probe = Math.min(0, planned.z * seconds) - reach - 1;
  if (ground) {
    const drop = limitRise(probe);
    if (drop > probe + 0.5) [floor, floorZ] = [ground, feet + drop];
  }
  for (const object of objects) {
    if (object === player || object === ground || !is3D(object)) continue;
    const top = object.getDrawableZ() + object.getFlipShift().z + object.getDepth();
    // A lift can rise past the feet between two frames.
    const highest = object === last.floor ? player.getCenterZInScene() : feet;
    if (
      top <= floorZ ||
      top > Math.max(highest, feet + reach) + 0.01 ||
      !object.isPointNear(x, y) ||
      !object.isPointInside(x, y)
    )
      continue;
    floor = object;
    floorZ = top;
  }
  if (!floor && !ground) floorZ = Math.min(groundZ, feet);

  const fallenTo = feet + planned.z * seconds;
  const isOnFloor = planned.z <= 0 && fallenTo <= floorZ + reach;
  const rise = isOnFloor ? floorZ - feet : limitRise(fallenTo - feet);
  player.setZ(player.getZ() + rise);
  return {
    velocity: { x: walked.x / seconds, y: walked.y / seconds, z: (feet + rise - startZ) / seconds },
    isOnFloor,
    floor,
    hasHitCeiling: planned.z > 0 && feet + rise < fallenTo - 0.01,
  };
}
