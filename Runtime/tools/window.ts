import { stopTrying, tryUntilGranted } from '../input/gestures';
import type { RuntimeScene } from '../scene/RuntimeScene';

export const isFullScreen = (_scene: RuntimeScene): boolean => !!document.fullscreenElement;
export function setFullScreen(scene: RuntimeScene, isFull: boolean, keepsRatio: boolean): void {
  scene.game.setKeepsRatio(keepsRatio || !isFull);
  stopTrying(document);
  // Some phones don't have it, and a page can forbid it to the games that it embeds.
  if (isFull && document.fullscreenEnabled)
    tryUntilGranted(document, () => document.documentElement.requestFullscreen());
  else if (!isFull && document.fullscreenElement) document.exitFullscreen().catch(() => {});
}

export const setGameResolutionSize = (scene: RuntimeScene, width: number, height: number): void =>
  scene.game.setResolution(width, height);
export function setWindowTitle(_scene: RuntimeScene, title: string): void {
  document.title = title;
}
export const getGameWidth = (scene: RuntimeScene): number => scene.game.getResolutionWidth();
export const getGameHeight = (scene: RuntimeScene): number => scene.game.getResolutionHeight();
export const getScreenWidth = (_scene: RuntimeScene): number => screen.width;
export const getScreenHeight = (_scene: RuntimeScene): number => screen.height;
