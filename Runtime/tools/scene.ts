import { readColor } from '../colors';
import type { ObjectsContext } from '../scene/InstanceContainer';
import type { RuntimeScene } from '../scene/RuntimeScene';

export const hasJustBegun = (scene: RuntimeScene): boolean => scene.hasJustBegun();
export const hasJustResumed = (scene: RuntimeScene): boolean => scene.hasJustResumed();
export const getName = (scene: RuntimeScene): string => scene.getName();

export function replaceScene(scene: RuntimeScene, sceneName: string, stopsOthers: boolean): void {
  scene.request = { kind: 'replace', sceneName, stopsOthers };
}
export function pushScene(scene: RuntimeScene, sceneName: string): void {
  scene.request = { kind: 'push', sceneName };
}
export function popScene(scene: RuntimeScene): void {
  scene.request = { kind: 'pop' };
}
export function stopGame(scene: RuntimeScene): void {
  scene.request = { kind: 'stopGame' };
}

export function setBackgroundColor(scene: RuntimeScene, color: string): void {
  scene.backgroundColor = readColor(color);
}
export const createObjectsFromExternalLayout = (
  context: ObjectsContext,
  name: string,
  x: number,
  y: number,
  z: number,
): void => context.createObjectsFromExternalLayout(name, x, y, z);
