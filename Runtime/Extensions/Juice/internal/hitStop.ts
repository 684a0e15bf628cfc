import { lerp, OnceTriggers, perScene, type RuntimeScene } from '@runtime/engine';

/** In real milliseconds. `left` includes the easing back. */
interface HitStop {
  left: number;
  easeBack: number;
  factor: number;
  normalScale: number;
  /** Its last change of the time scale, or -1. What events set since then holds afterwards. */
  ownChange: number;
}

/** The freezes that events ask for, by their length. */
const getState = perScene(
  () => ({ running: null as HitStop | null, freezes: new OnceTriggers() }),
  'Juice hit stop',
);

function setScale(scene: RuntimeScene, stop: HitStop, factor: number): void {
  const time = scene.getTimeManager();
  if (time.timeScaleChanges !== stop.ownChange) stop.normalScale = time.getTimeScale();
  time.setTimeScale(stop.normalScale * factor);
  stop.ownChange = time.timeScaleChanges;
}

export function hitStop(scene: RuntimeScene, duration: number, factor: number, easeBack: number): void {
  const state = getState(scene);
  const length = duration + Math.max(0, easeBack);
  // Frozen objects go on touching each other: events that freeze the game while they do would never let it go on.
  if (factor <= 0 && !state.freezes.trigger(length, scene.getFrameNumber())) return;
  const left = Math.max(state.running?.left ?? 0, length);
  if (!(left > 0)) return;
  state.running = { normalScale: 1, ownChange: -1, ...state.running, left, easeBack, factor };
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
