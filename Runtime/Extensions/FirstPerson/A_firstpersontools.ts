import { addGameCompanion, evtTools, type RuntimeObject, type RuntimeScene } from '@runtime/engine';
import type { ObjectLists } from '@runtime/tools/lists';
import type { SurfaceBehavior } from './firstpersonbehavior';
import { defaultSurface, type SurfaceName, surfaceNames } from './internal/properties';

let canvas: HTMLCanvasElement | null = null;
addGameCompanion((page) => {
  canvas = page.canvas;
});

export const isPointerLocked = (): boolean => !!canvas && canvas.ownerDocument.pointerLockElement === canvas;
export function lockPointer(): void {
  // Browsers refuse without a click, and for a moment after Esc. Neither is an error: the next click tries again.
  if (!isPointerLocked()) Promise.resolve(canvas?.requestPointerLock?.()).catch(() => {});
}
export function releasePointer(): void {
  if (isPointerLocked()) canvas!.ownerDocument.exitPointerLock();
}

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
