import {
  evtTools,
  perScene,
  type RuntimeScene,
  readColor,
  registerExtensionCallbacks,
  type Variable,
  writeColor,
} from '@runtime/engine';
import { addTween, findTween, type NewTween, removeTween, type Setter, type Tween } from './TweenManager';

const layerOf = (scene: RuntimeScene, { layer = '' }: Tween) => scene.getLayer(layer);

const setters: Record<string, Setter<RuntimeScene>> = {
  variable: (_scene, { variable, value }) => variable?.setNumber(value),
  cameraPosition(scene, tween) {
    layerOf(scene, tween).setCameraX(tween.value);
    layerOf(scene, tween).setCameraY(tween.secondValue);
  },
  cameraZ: (scene, tween) => layerOf(scene, tween).setCameraZ(tween.value),
  cameraZoom: (scene, tween) => layerOf(scene, tween).setCameraZoom(tween.value),
  cameraRotation: (scene, tween) => layerOf(scene, tween).setCameraRotation(tween.value),
  effectNumber: (scene, tween) =>
    layerOf(scene, tween).effects.setNumber(tween.names[0]!, tween.names[1]!, tween.value),
  effectColor: (scene, tween) =>
    layerOf(scene, tween).effects.setText(tween.names[0]!, tween.names[1]!, writeColor(tween.value)),
};

const host = { setters };
const getState = perScene(() => ({ list: [] as Tween[] }), 'Tween');
const find = (scene: RuntimeScene, id: string) => findTween(getState(scene).list, id);

registerExtensionCallbacks('Tween', {
  onScenePreEvents(scene) {
    for (const tween of getState(scene).list) {
      const timed = tween.layer === undefined ? scene : scene.getLayer(tween.layer);
      if (tween.isPlaying()) tween.step(timed.getElapsedTime() / 1000, scene, host);
    }
  },
});

function add(scene: RuntimeScene, id: string, tween: NewTween): void {
  const state = getState(scene);
  state.list = addTween(state.list, id, tween, scene.getFrameNumber());
}

function tweenVariable(
  scene: RuntimeScene,
  id: string,
  variable: Variable,
  from: number,
  to: number,
  easing: string,
  duration: number,
): void {
  add(scene, id, { kind: 'variable', variable, from: [from], to: [to], easing, duration });
}

function tweenValue(
  scene: RuntimeScene,
  id: string,
  from: number,
  to: number,
  easing: string,
  duration: number,
  isExponential: boolean,
  layer?: string,
): void {
  const interpolation = isExponential ? 'exponential' : 'linear';
  add(scene, id, { kind: 'value', from: [from], to: [to], easing, duration, interpolation, layer });
}

function tweenCameraPosition(
  scene: RuntimeScene,
  id: string,
  x: number,
  y: number,
  layer: string,
  easing: string,
  duration: number,
): void {
  const camera = scene.getLayer(layer);
  const from = [camera.getCameraX(), camera.getCameraY()];
  add(scene, id, { kind: 'cameraPosition', layer, from, to: [x, y], easing, duration });
}

const cameraTween =
  (
    kind: string,
    getter: 'getCameraZ' | 'getCameraZoom' | 'getCameraRotation',
    interpolation: NewTween['interpolation'] = 'linear',
  ) =>
  (scene: RuntimeScene, id: string, to: number, layer: string, easing: string, duration: number): void =>
    add(scene, id, {
      kind,
      layer,
      from: [scene.getLayer(layer)[getter]()],
      to: [to],
      easing,
      duration,
      interpolation,
    });

// Zooming by equal factors looks steady.
const tweenCameraZoom = cameraTween('cameraZoom', 'getCameraZoom', 'exponential');
const tweenCameraRotation = cameraTween('cameraRotation', 'getCameraRotation');

/** The older actions end with milliseconds and the easing, where the newer ones have the easing and seconds. */
const withMilliseconds =
  <Start extends unknown[]>(tween: (...args: [...Start, string, number]) => void) =>
  (...args: [...Start, number, string]): void =>
    tween(...(args.slice(0, -2) as Start), args.at(-1) as string, (args.at(-2) as number) / 1000);

const tweenVariableNumber3 = (
  scene: RuntimeScene,
  id: string,
  variable: Variable,
  to: number,
  easing: string,
  duration: number,
) => tweenVariable(scene, id, variable, variable.getAsNumber(), to, easing, duration);

Object.assign(evtTools['tween']!, {
  tweenVariableNumber: withMilliseconds(tweenVariable),
  tweenVariableNumber2: withMilliseconds(tweenVariableNumber3),
  tweenVariableNumber3,
  addLayoutValueTween: tweenValue,
  addLayerValueTween: tweenValue,
  tweenCamera: withMilliseconds(tweenCameraPosition),
  tweenCamera2: tweenCameraPosition,
  tweenCameraZ: cameraTween('cameraZ', 'getCameraZ'),
  tweenCameraZoom: withMilliseconds(tweenCameraZoom),
  tweenCameraZoom2: tweenCameraZoom,
  tweenCameraRotation: withMilliseconds(tweenCameraRotation),
  tweenCameraRotation2: tweenCameraRotation,
  tweenNumberEffectPropertyTween(
    scene: RuntimeScene,
    id: string,
    to: number,
    layer: string,
    effect: string,
    property: string,
    easing: string,
    duration: number,
  ): void {
    const from = [scene.getLayer(layer).effects.getNumber(effect, property)];
    add(scene, id, {
      kind: 'effectNumber',
      layer,
      names: [effect, property],
      from,
      to: [to],
      easing,
      duration,
    });
  },
  tweenColorEffectPropertyTween(
    scene: RuntimeScene,
    id: string,
    color: string,
    layer: string,
    effect: string,
    property: string,
    easing: string,
    duration: number,
  ): void {
    const from = [readColor(scene.getLayer(layer).effects.find(effect)?.texts[property] ?? '')];
    const [names, to] = [[effect, property], [readColor(color)]];
    add(scene, id, { kind: 'effectColor', interpolation: 'color', layer, names, from, to, easing, duration });
  },
  sceneTweenExists: (scene: RuntimeScene, id: string) => find(scene, id) !== undefined,
  sceneTweenIsPlaying: (scene: RuntimeScene, id: string) => find(scene, id)?.isPlaying() ?? false,
  sceneTweenHasFinished: (scene: RuntimeScene, id: string) => find(scene, id)?.hasFinished() ?? false,
  pauseSceneTween: (scene: RuntimeScene, id: string) => find(scene, id)?.setPaused(true),
  resumeSceneTween: (scene: RuntimeScene, id: string) => find(scene, id)?.setPaused(false),
  stopSceneTween: (scene: RuntimeScene, id: string, jumpsToEnd: boolean) =>
    find(scene, id)?.stop(jumpsToEnd, scene, host),
  removeSceneTween(scene: RuntimeScene, id: string): void {
    const state = getState(scene);
    state.list = removeTween(state.list, id);
  },
  getProgress: (scene: RuntimeScene, id: string) => find(scene, id)?.getProgress() ?? 0,
  getValue: (scene: RuntimeScene, id: string) => find(scene, id)?.getValue() ?? 0,
});
