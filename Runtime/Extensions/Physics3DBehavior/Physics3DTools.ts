import { evtTools, type RuntimeObject } from '@runtime/engine';
import type { ObjectLists } from '@runtime/tools/lists';
import type { Physics3DRuntimeBehavior } from './Physics3DRuntimeBehavior';
import type { PhysicsCharacter3DRuntimeBehavior } from './PhysicsCharacter3DRuntimeBehavior';

type Partners<Behavior> = (behavior: Behavior) => Iterable<RuntimeObject>;

/** Picks the objects whose behavior names an object of the second list as its partner, and those partners. */
const pickPartners =
  <Behavior>(getPartners: Partners<Behavior>) =>
  (first: ObjectLists, behaviorName: string, second: ObjectLists, isInverted: boolean): boolean =>
    evtTools.objects.keepPartners(first, second, isInverted, (object) => {
      const behavior = object.getBehavior(behaviorName);
      return behavior === object ? [] : getPartners(behavior as Behavior);
    });

const pickFloors = pickPartners<PhysicsCharacter3DRuntimeBehavior>((character) => {
  const floor = character.getFloor();
  return floor ? [floor] : [];
});

export const physics3d = {
  areColliding: pickPartners<Physics3DRuntimeBehavior>((physics) => physics.getTouched('touching')),
  haveStartedColliding: pickPartners<Physics3DRuntimeBehavior>((physics) => physics.getTouched('started')),
  haveStoppedColliding: pickPartners<Physics3DRuntimeBehavior>((physics) => physics.getTouched('stopped')),
  isOnPlatform: (
    characters: ObjectLists,
    behaviorName: string,
    platforms: ObjectLists,
    _platformBehaviorName: string,
    isInverted: boolean,
  ): boolean => pickFloors(characters, behaviorName, platforms, isInverted),
};
