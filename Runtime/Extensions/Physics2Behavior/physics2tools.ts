import { evtTools } from '@runtime/engine';
import type { ObjectLists } from '@runtime/tools/lists';
import type { TouchPhase } from './internal/Touches';
import type { Physics2RuntimeBehavior } from './physics2runtimebehavior';

const pickTouching =
  (phase: TouchPhase) =>
  (first: ObjectLists, behaviorName: string, second: ObjectLists, isInverted: boolean): boolean =>
    evtTools.objects.keepPartners(first, second, isInverted, (object) => {
      const { touches } = object.getBehavior(behaviorName) as Partial<Physics2RuntimeBehavior>;
      return touches?.find(phase).map(({ owner }) => owner) ?? [];
    });

export const physics2 = {
  areObjectsColliding: pickTouching('touching'),
  haveObjectsStartedColliding: pickTouching('started'),
  haveObjectsStoppedColliding: pickTouching('stopped'),
};
