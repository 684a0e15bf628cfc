import type { RuntimeObject } from '@runtime/engine';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { is3D } from '../../internal/objectKinds';
import type {
  CharacterMove,
  CharacterPilot,
} from '../../Physics3DBehavior/PhysicsCharacter3DRuntimeBehavior';

/** Without physics, nothing stops a player: it stands on the highest box below it, or else at `groundZ`. */
export function moveFreely(
  player: RuntimeObject3D,
  pilot: CharacterPilot,
  groundZ: number,
  wasOnFloor: boolean,
  seconds: number,
): CharacterMove {
  const planned = pilot.plan(seconds);
  player.setPosition(player.x + planned.x * seconds, player.y + planned.y * seconds);
  const [x, y, feet] = [player.getCenterXInScene(), player.getCenterYInScene(), player.getDrawableZ()];
  const reach = wasOnFloor ? Math.max(0, pilot.getStepHeight()) : 0;

  let floor: RuntimeObject | null = null;
  let floorZ = Number.NEGATIVE_INFINITY;
  for (const object of player.container.getAllInstances()) {
    if (object === player || !is3D(object)) continue;
    const top = object.getDrawableZ() + object.getDepth();
    if (
      top <= floorZ ||
      top > feet + reach + 0.01 ||
      !object.isNear(x, y, x, y) ||
      !object.isPointInside(x, y)
    )
      continue;
    floor = object;
    floorZ = top;
  }
  if (!floor) floorZ = Math.min(groundZ, feet);

  const fallenTo = feet + planned.z * seconds;
  const isOnFloor = planned.z <= 0 && fallenTo <= floorZ + reach;
  const rise = (isOnFloor ? floorZ : fallenTo) - feet;
  player.setZ(player.getZ() + rise);
  return {
    velocity: { ...planned, z: rise / seconds },
    isOnFloor,
    floor: isOnFloor ? floor : null,
    hasHitCeiling: false,
  };
}
