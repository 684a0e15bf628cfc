import type { MouseButton } from '@core/tables/mouseButtons';
import type { RuntimeScene } from '../scene/RuntimeScene';

export const isKeyPressed = (scene: RuntimeScene, key: string): boolean => scene.game.input.isKeyPressed(key);
export const isKeyJustPressed = (scene: RuntimeScene, key: string): boolean =>
  scene.game.input.isKeyJustPressed(key);
export const wasKeyReleased = (scene: RuntimeScene, key: string): boolean =>
  scene.game.input.wasKeyReleased(key);
export const isAnyKeyPressed = (scene: RuntimeScene): boolean => scene.game.input.isAnyKeyPressed();
export const getLastPressedKey = (scene: RuntimeScene): string => scene.game.input.getLastPressedKey();

export const isMouseButtonPressed = (scene: RuntimeScene, button: string): boolean =>
  scene.game.input.isMouseButtonPressed(button as MouseButton);
export const wasMouseButtonReleased = (scene: RuntimeScene, button: string): boolean =>
  scene.game.input.wasMouseButtonReleased(button as MouseButton);
