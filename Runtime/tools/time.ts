import { type AsyncTask, WaitTask } from '../scene/AsyncTask';
import type { RuntimeScene } from '../scene/RuntimeScene';

/** In seconds, from a limit on if one is given. */
export const getTimer = (scene: RuntimeScene, name: string, limit?: number): number =>
  scene.getTimers().getTime(name, limit);
export const isTimerPaused = (scene: RuntimeScene, name: string): boolean =>
  scene.getTimers().get(name)?.isPaused() ?? false;
export const resetTimer = (scene: RuntimeScene, name: string): void => scene.getTimers().start(name);
export const pauseTimer = (scene: RuntimeScene, name: string): void => scene.getTimers().pause(name);
export const resumeTimer = (scene: RuntimeScene, name: string): void => scene.getTimers().resume(name);
export const removeTimer = (scene: RuntimeScene, name: string): void => scene.getTimers().delete(name);

export const getTimeScale = (scene: RuntimeScene): number => scene.getTimeManager().getTimeScale();
export const setTimeScale = (scene: RuntimeScene, scale: number): void =>
  scene.getTimeManager().setTimeScale(scale);
export const getTimeDelta = (scene: RuntimeScene): number => scene.getElapsedTime() / 1000;
export const getTimeFromStart = (scene: RuntimeScene): number =>
  scene.getTimeManager().getTimeFromStart() / 1000;

export const wait = (seconds: number): AsyncTask => new WaitTask(seconds);

/** A part of the date and time on the player's clock. */
export function getCurrentTime(part: string): number {
  const now = new Date();
  switch (part) {
    case 'year':
      return now.getFullYear();
    case 'month':
      return now.getMonth() + 1;
    case 'day of the month':
      return now.getDate();
    case 'day of the week':
      return now.getDay();
    case 'hour':
      return now.getHours();
    case 'minute':
      return now.getMinutes();
    case 'second':
      return now.getSeconds();
    default:
      return now.getTime();
  }
}
