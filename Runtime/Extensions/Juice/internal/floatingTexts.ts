/*
 * Shows short-lived texts that pop up, rise and fade. popText builds a Pixi text on a layer and
 * records it in the state of the scene; the variants for objects and numbers all end there.
 * stepFloatingTexts has to be called with the elapsed seconds: it ages the records, places their
 * views from the stored start point, and destroys those whose time is over. The look comes from
 * defaults or from a text object chosen beforehand, and is read once, when a text is made.
 */
import {
  getSceneObject,
  hash,
  perScene,
  type RuntimeScene,
  readColor,
  readTextLook,
  smoothStep,
  type TextLook,
} from '@runtime/engine';
import { makeTextStyle, PixiContainerRenderer } from '@runtime/pixi';
import type { ObjectLists } from '@runtime/tools/lists';
import { Text } from 'pixi.js';

interface FloatingText {
  /**
   * Null without a Pixi renderer: the text still ages and counts, but nothing is drawn.
   */
  view: Text | null;
  x: number;
  y: number;
  size: number;
  age: number;
  duration: number;
  drift: number;
}
type Style = [color: string, size: number, duration: number];

/** Each text is a texture: an action that runs in every frame must not fill the memory. */
const maxCount = 200;

const getState = perScene(() => ({ texts: [] as FloatingText[], made: 0 }));
/** The text object that the texts look like. */
const getStyle = perScene(() => ({ object: '' }), 'Juice numbers style');

/**
 * Without a chosen object, or when its name is no longer in the scene, the defaults apply. Their
 * outline and shadow grow with the text: a size of 30 gives an outline of 5.
 */
function getLook(scene: RuntimeScene, size: number): TextLook {
  const data: { content?: object } | undefined = scene._objects.get(getStyle(scene).object);
  if (data) return readTextLook(data.content);
  return readTextLook({
    bold: true,
    isOutlineEnabled: true,
    outlineColor: '25;20;35',
    outlineThickness: size / 6,
    isShadowEnabled: true,
    shadowColor: '0;0;0',
    shadowOpacity: 110,
    shadowDistance: size / 14,
    shadowAngle: 90,
    shadowBlurRadius: 2,
  });
}

export function popText(
  scene: RuntimeScene,
  text: string,
  x: number,
  y: number,
  layer: string,
  ...[color, size, duration]: Style
): void {
  const state = getState(scene);
  let view: Text | null = null;
  if (scene.renderer instanceof PixiContainerRenderer) {
    const look = { ...getLook(scene, size), color: readColor(color), characterSize: size };
    const style = makeTextStyle(look, scene.getGame().resources.fonts.getFontFamily(look.font), null);
    // The scale of 0 hides the text until the first step sizes it.
    view = new Text({ text, style, x, y, anchor: 0.5, scale: 0, zIndex: Number.MAX_SAFE_INTEGER });
    scene.renderer.getLayerContainer(layer).addChild(view);
  }
  // The counter only grows, so each text hashes another number and texts from the same spot can
  // drift apart.
  state.texts.push({ view, x, y, size, age: 0, duration, drift: hash(state.made++) - 0.5 });
  // The oldest text gives way, even if it hasn't faded yet.
  if (state.texts.length > maxCount) state.texts.shift()?.view?.destroy({ style: true });
}

export function popTextOnObject(
  scene: RuntimeScene,
  lists: ObjectLists,
  text: string,
  ...style: Style
): void {
  // Children of a custom object float above it.
  for (const object of [...lists.values()].flat().map(getSceneObject))
    popText(
      scene,
      text,
      object.getCenterXInScene(),
      object.getDrawableY() - style[1] / 2,
      object.layer,
      ...style,
    );
}

/**
 * Keeps two decimals at most, without trailing zeros: 2.5 stays "2.5" and 3.14159 becomes "3.14".
 */
const format = (value: number): string => String(Math.round(value * 100) / 100);

export const popNumber = (
  scene: RuntimeScene,
  value: number,
  ...rest: [x: number, y: number, layer: string, ...Style]
): void => popText(scene, format(value), ...rest);
export const popNumberOnObject = (
  scene: RuntimeScene,
  lists: ObjectLists,
  value: number,
  ...style: Style
): void => popTextOnObject(scene, lists, format(value), ...style);

/**
 * Only the first object name counts. A name that the scene doesn't know leaves the former style in
 * place.
 */
export function setNumbersStyle(scene: RuntimeScene, lists: ObjectLists): void {
  const [name = ''] = lists.keys();
  if (scene._objects.has(name)) getStyle(scene).object = name;
}
export function useDefaultNumbersStyle(scene: RuntimeScene): void {
  getStyle(scene).object = '';
}
export const floatingNumbersCount = (scene: RuntimeScene): number => getState(scene).texts.length;

export function stepFloatingTexts(scene: RuntimeScene, seconds: number): void {
  const state = getState(scene);
  state.texts = state.texts.filter((text) => {
    text.age += seconds;
    const { view, age, size } = text;
    const part = age / text.duration;
    // Negated so that NaN ends the text too: a duration of 0 gives 0 / 0 at age 0.
    if (!(part >= 0 && part < 1)) {
      view?.destroy({ style: true });
      return false;
    }
    if (!view) return true;
    // Fast at first, then slower: halfway through, 0.875 of the way is done, so a text of size 20
    // has risen 28 of its 32 pixels.
    const risen = 1 - (1 - part) ** 3;
    view.position.set(text.x + text.drift * size * risen, text.y - size * 1.6 * risen);
    // In seconds, not in parts of the duration: it swells to 1.3 by 0.08 s and settles at 1 by 0.2
    // s.
    view.scale.set(1.3 * smoothStep(0, 0.08, age) - 0.3 * smoothStep(0.08, 0.2, age));
    view.alpha = 1 - smoothStep(0.6, 1, part);
    return true;
  });
}
