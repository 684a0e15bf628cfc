import { lerp, perScene, type RuntimeScene } from '@runtime/engine';

/** In real milliseconds. `left` includes the easing back. */
interface HitStop {
  left: number;
  easeBack: number;
  factor: number;
  normalScale: number;
  /** What the hit stop last set. Any other time scale was set by the events, and holds afterwards. */
  ownScale: number;
}

const getState = perScene(() => ({ running: null as HitStop | null }), 'Juice hit stop');

function setScale(scene: RuntimeScene, stop: HitStop, factor: number): void {
  const time = scene.getTimeManager();
  if (time.getTimeScale() !== stop.ownScale) stop.normalScale = time.getTimeScale();
  time.setTimeScale(stop.normalScale * factor);
  stop.ownScale = time.getTimeScale();
}

export function hitStop(scene: RuntimeScene, duration: number, factor: number, easeBack: number): void {
  const state = getState(scene);
  const scale = scene.getTimeManager().getTimeScale();
  const left = Math.max(state.running?.left ?? 0, duration + Math.max(0, easeBack));
  if (!(left > 0)) return;
  state.running = { normalScale: scale, ownScale: scale, ...state.running, left, easeBack, factor };
  setScale(scene, state.running, factor);
}

export function cancelHitStop(scene: RuntimeScene): void {
  const state = getState(scene);
  if (state.running) setScale(scene, state.running, 1);
  state.running = null;
}

export const isHitStopActive = (scene: RuntimeScene): boolean => getState(scene).running !== null;

export function stepHitStop(scene: RuntimeScene, milliseconds: number): void {
  const stop = getState(scene).running;
  if (!stop) return;
  stop.left -= milliseconds;
  if (stop.left <= 0) cancelHitStop(scene);
  else
    setScale(
      scene,
      stop,
      stop.left < stop.easeBack ? lerp(1, stop.factor, stop.left / stop.easeBack) : stop.factor,
    );
}
