import { toFinite } from '../numbers';
import { Timers } from './Timer';

const longestFrame = 10_000;
/**
 * The time of a frame, in milliseconds. Whatever the scale is, what moves in steps gets to its end. Time that has really
 * passed counts in full, such as while the game was hidden.
 */
export const scaleFrameTime = (time: number, scale: number): number =>
  Math.min(toFinite(time * scale), Math.max(time, longestFrame));

/** The time of a scene: its scaled frame time and its timers. All in milliseconds. */
export class TimeManager {
  _timeScale = 1;
  /** Counts how often the time scale was set, also to the value that it had. */
  timeScaleChanges = 0;
  _timers = new Timers();
  private elapsedTime = 0;
  private realElapsedTime = 0;
  private timeFromStart = 0;

  update(realElapsedTime: number): void {
    this.realElapsedTime = realElapsedTime;
    this.elapsedTime = scaleFrameTime(realElapsedTime, this._timeScale);
    this.timeFromStart += this.elapsedTime;
    this._timers.update(this.elapsedTime);
  }

  getElapsedTime(): number {
    return this.elapsedTime;
  }
  /** Whatever the time scale is. */
  getRealElapsedTime(): number {
    return this.realElapsedTime;
  }
  getTimeFromStart(): number {
    return this.timeFromStart;
  }
  getTimeScale(): number {
    return this._timeScale;
  }
  setTimeScale(scale: number): void {
    this._timeScale = Math.max(0, scale);
    this.timeScaleChanges++;
  }
  getTimers(): Timers {
    return this._timers;
  }
}
