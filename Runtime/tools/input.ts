import type { MouseButton } from '@core/tables/mouseButtons';
import type { RuntimeObject } from '../objects/RuntimeObject';
import type { InstanceContainer } from '../scene/InstanceContainer';
import type { Point } from '../scene/Layer';
import type { RuntimeScene } from '../scene/RuntimeScene';
import { keep, type ObjectLists } from './lists';

// --- Keyboard

export const isKeyPressed = (scene: RuntimeScene, key: string): boolean => scene.game.input.isKeyPressed(key);
export const isKeyJustPressed = (scene: RuntimeScene, key: string): boolean =>
  scene.game.input.isKeyJustPressed(key);
export const wasKeyReleased = (scene: RuntimeScene, key: string): boolean =>
  scene.game.input.wasKeyReleased(key);
export const isAnyKeyPressed = (scene: RuntimeScene): boolean => scene.game.input.isAnyKeyPressed();
export const wasAnyKeyReleased = (scene: RuntimeScene): boolean => scene.game.input.wasAnyKeyReleased();
export const endPresses = (scene: RuntimeScene): void => scene.game.input.endPresses();
export const getLastPressedKey = (scene: RuntimeScene): string => scene.game.input.getLastPressedKey();

// --- Mouse

export const isMouseButtonPressed = (scene: RuntimeScene, button: string): boolean =>
  scene.game.input.isMouseButtonPressed(button as MouseButton);
export const isMouseButtonJustPressed = (scene: RuntimeScene, button: string): boolean =>
  scene.game.input.isMouseButtonJustPressed(button as MouseButton);
export const wasMouseButtonReleased = (scene: RuntimeScene, button: string): boolean =>
  scene.game.input.wasMouseButtonReleased(button as MouseButton);
export const isMouseWheelUp = (scene: RuntimeScene): boolean => scene.game.input.getMouseWheelDelta() > 0;
export const isMouseWheelDown = (scene: RuntimeScene): boolean => scene.game.input.getMouseWheelDelta() < 0;
export const isCursorInside = (scene: RuntimeScene): boolean => scene.game.input.isCursorInside();
export const hideCursor = (scene: RuntimeScene): void => scene.game.showCursor(false);
export const showCursor = (scene: RuntimeScene): void => scene.game.showCursor(true);

function getCursor(container: InstanceContainer, layer: string): Point {
  const { input } = container.getGame();
  return container.getLayer(layer).toLayer(input.getCursorX(), input.getCursorY());
}
export const getCursorX = (container: InstanceContainer, layer: string): number =>
  getCursor(container, layer).x;
export const getCursorY = (container: InstanceContainer, layer: string): number =>
  getCursor(container, layer).y;

/**
 * Keeps those under the cursor, or under a touch of this frame, as their layer shows them. What is hidden itself counts, too:
 * a button can show another object in its place while the cursor is on it.
 */
export function isCursorOnObject(
  scene: RuntimeScene,
  lists: ObjectLists,
  isPrecise: boolean,
  isInverted: boolean,
): boolean {
  const places = scene.game.input.getPointedPlaces().map((place) => ({ place, rays: new Map() }));
  const names = [...lists.keys()];
  const isUnder = (object: RuntimeObject) =>
    object.isPlaceShown() &&
    places.some(({ place, rays }) => object.findSeenPoint(place, isPrecise, names, rays));
  return keep(lists, (object) => isUnder(object) !== isInverted);
}

// --- Touches

/** The touches that were taken last, for the expressions that stand for them. */
interface TakenTouches {
  frame: number;
  started: number;
  ended: number;
  lastStarted: number;
  lastEnded: number;
}
const takenTouches = new WeakMap<RuntimeScene, TakenTouches>();

function getTaken(scene: RuntimeScene): TakenTouches {
  const frame = scene.getFrameNumber();
  const known = takenTouches.get(scene);
  if (known?.frame === frame) return known;
  const { lastStarted = 0, lastEnded = 0 } = known ?? {};
  const taken = { frame, started: 0, ended: 0, lastStarted, lastEnded };
  takenTouches.set(scene, taken);
  return taken;
}

export const hasAnyTouchStarted = (scene: RuntimeScene): boolean =>
  scene.game.input.getStartedTouchIds().length > 0;
export const getStartedTouchId = (scene: RuntimeScene): number =>
  scene.game.input.getStartedTouchIds()[0] ?? 0;
export function popStartedTouch(scene: RuntimeScene): boolean {
  const taken = getTaken(scene);
  const touch = scene.game.input.getStartedTouchIds()[taken.started];
  if (touch === undefined) return false;
  taken.started++;
  taken.lastStarted = touch;
  return true;
}
export function popEndedTouch(scene: RuntimeScene): boolean {
  const taken = getTaken(scene);
  const touch = scene.game.input.getEndedTouchIds()[taken.ended];
  if (touch === undefined) return false;
  taken.ended++;
  taken.lastEnded = touch;
  return true;
}
export const getLastTouchId = (scene: RuntimeScene): number => getTaken(scene).lastStarted;
export const getLastEndedTouchId = (scene: RuntimeScene): number => getTaken(scene).lastEnded;
export const hasTouchEnded = (scene: RuntimeScene, touch: number): boolean =>
  scene.game.input.getEndedTouchIds().includes(touch);
function getTouch(container: InstanceContainer, touch: number, layer: string): Point {
  const { x, y } = container.getGame().input.getTouch(touch) ?? { x: 0, y: 0 };
  return container.getLayer(layer).toLayer(x, y);
}
export const getTouchX = (container: InstanceContainer, touch: number, layer: string): number =>
  getTouch(container, touch, layer).x;
export const getTouchY = (container: InstanceContainer, touch: number, layer: string): number =>
  getTouch(container, touch, layer).y;
