import { NamedItems } from '../NamedItems';

let lastStart = 0;

export class Timer {
  static readonly notSaved: readonly string[] = ['start', 'latestStep', 'rest'];

  /** In milliseconds. */
  _time = 0;
  _paused = false;
  /** Each start has a number of its own. */
  private start = 0;
  /** The time of its latest frame. One that was restored has none yet. */
  private latestStep?: number;
  /** By how much it has passed, in this frame, a limit that events compare it with. */
  private rest?: number | undefined;

  constructor(readonly _name: string) {}

  advance(elapsedTime: number): void {
    this.latestStep = elapsedTime;
    this.rest = undefined;
    if (!this._paused) this._time += elapsedTime;
  }
  /** Events that repeat start it again after their limit: without the rest, they would be slower at fewer frames. */
  reset(): void {
    this._time = this.rest ?? 0;
    this.rest = undefined;
    this.start = ++lastStart;
  }
  setPaused(isPaused: boolean): void {
    this._paused = isPaused;
  }
  isPaused(): boolean {
    return this._paused;
  }
  /** In seconds. */
  getTime(): number {
    return this._time / 1000;
  }
  /** In seconds, from a limit on: below 0 before it is reached. */
  getTimeSince(limit: number): number {
    // To the microsecond: the last digits of a sum of frames would cost one more.
    const time = Math.round(this._time * 1000 - limit * 1_000_000) / 1000;
    // Events that ask whether it is more than the limit can find it there one frame later.
    const isNew = time >= 0 && time <= (this.latestStep ?? 0) + 0.001;
    if (isNew) this.rest = limit > 0 ? time % (limit * 1000) : 0;
    return time / 1000;
  }
  getTimelessState(): unknown {
    // Events may start it again in every frame.
    return [this._name, this._paused, this._time && this.start];
  }
}

/** The timers of a scene or an object. A timer exists from its first start. */
export class Timers extends NamedItems<Timer> {
  static makeExample(): Timers {
    const timers = new Timers();
    timers.start('');
    return timers;
  }

  update(elapsedTime: number): void {
    for (const name in this.items) this.items[name]!.advance(elapsedTime);
  }
  /** Starts the timer, or starts it again. */
  start(name: string): void {
    const timer = this.get(name) ?? this.set(name, new Timer(name));
    timer.reset();
    timer.setPaused(false);
  }
  pause(name: string): void {
    (this.get(name) ?? this.set(name, new Timer(name))).setPaused(true);
  }
  resume(name: string): void {
    (this.get(name) ?? this.set(name, new Timer(name))).setPaused(false);
  }
  getTimelessState(): unknown {
    return this.values().map((timer) => timer.getTimelessState());
  }
  /** In seconds, from a limit on if one is given. A timer that was never started is at 0. */
  getTime(name: string, limit = 0): number {
    const timer = this.get(name);
    if (!timer) return -limit;
    return limit === 0 ? timer.getTime() : timer.getTimeSince(limit);
  }
}
