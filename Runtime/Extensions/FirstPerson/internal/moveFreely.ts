import type { RuntimeObject } from '@runtime/engine';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { is3D } from '../../internal/objectKinds';
import { getTerrain } from '../../internal/Terrain';
import type {
  CharacterMove,
  CharacterPilot,
} from '../../Physics3DBehavior/PhysicsCharacter3DRuntimeBehavior';

/** Without physics, only terrain stops a player. It stands on that, on the highest box below it, or else at `groundZ`. */
export function moveFreely(
  player: RuntimeObject3D,
  pilot: CharacterPilot,
  groundZ: number,
  last: Pick<CharacterMove, 'isOnFloor' | 'floor'>,
  seconds: number,
): CharacterMove {
  const planned = pilot.plan(seconds);
  const reach = last.isOnFloor ? Math.max(0, pilot.getStepHeight()) : 0;
  const objects = player.container.getAllInstances();
  const ground = objects.find(getTerrain);
  const terrain = ground && getTerrain(ground);

  // Terrain is generated, so nobody knows in the editor how high to put a player.
  if (terrain) player.setZ(player.getZ() + terrain.getBuriedDepth(player));
  const startZ = player.getDrawableZ();
  const wanted = { x: planned.x * seconds, y: planned.y * seconds, z: 0 };
  const walked = terrain?.limitMove(player, wanted, reach) ?? wanted;
  player.setPosition(player.x + walked.x, player.y + walked.y);
  player.setZ(player.getZ() + walked.z);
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
      !object.isNear(x, y, x, y) ||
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
