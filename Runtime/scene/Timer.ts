import { NamedItems } from '../NamedItems';

let lastStart = 0;

export class Timer {
  static readonly notSaved: readonly string[] = ['start'];

  /** In milliseconds. */
  _time = 0;
  _paused = false;
  /** Each start has a number of its own. */
  private start = 0;

  constructor(readonly _name: string) {}

  reset(): void {
    this._time = 0;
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
    for (const name in this.items) {
      const timer = this.items[name]!;
      if (!timer._paused) timer._time += elapsedTime;
    }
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
  /** In seconds; 0 for a timer that was never started. */
  getTime(name: string): number {
    return this.get(name)?.getTime() ?? 0;
  }
}
