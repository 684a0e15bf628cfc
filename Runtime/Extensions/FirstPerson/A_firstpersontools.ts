import { evtTools, type RuntimeObject, type RuntimeScene } from '@runtime/engine';
import type { ObjectLists } from '@runtime/tools/lists';
import { isPointerLocked, lockPointer, releasePointer } from '../internal/pointerLock';
import { defaultSurface, type SurfaceName, surfaceNames } from '../internal/surfaces';
import type { SurfaceBehavior } from './firstpersonbehavior';

export { isPointerLocked, lockPointer, releasePointer };

export const findSurfaceName = (text: string): SurfaceName | undefined =>
  surfaceNames.find((name) => name.toLowerCase() === text.trim().toLowerCase());

/** Empty when the object says nothing of it. */
export function getSurfaceOf(object: RuntimeObject): SurfaceName | '' {
  const behavior = object.findBehavior<SurfaceBehavior>('FirstPerson::Surface');
  const variables = object.getVariables();
  const ofVariable = () => (variables.has('Surface') ? variables.get('Surface').getAsString() : '');
  return findSurfaceName(behavior?.activated() ? behavior.getSurface() : ofVariable()) ?? '';
}

function surfaceOf(_scene: RuntimeScene, lists: ObjectLists): string {
  const [object] = evtTools.lists.allIn(lists);
  return object ? getSurfaceOf(object) || defaultSurface : '';
}

evtTools['firstPerson'] = { isPointerLocked, lockPointer, releasePointer, surfaceOf };
