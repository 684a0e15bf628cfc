import type { RuntimeScene } from './RuntimeScene';

/**
 * How the actions ended that events have waited for, by the name of the action. The same action may have run again since.
 * Plain data, because events that wait again are saved with it.
 */
export type Outcomes = Readonly<Record<string, unknown>>;

let known: Outcomes = {};
/** Those that the running events have waited for. */
export const getOutcomes = (): Outcomes => known;
export function runWithOutcomes(outcomes: Outcomes, run: () => void): void {
  known = outcomes;
  try {
    run();
  } finally {
    known = {};
  }
}

/** An asynchronous task that events can await. */
export abstract class AsyncTask {
  /** Events can also start an action and go on at once. */
  isAwaited = false;

  /** Polled once a frame: true once it is done. `elapsedTime` is in milliseconds. */
  abstract update(elapsedTime: number): boolean;
  /** Called once it is done, for each event that waits. Null if others have got what it gives: the events don't go on. */
  take(): Outcomes | null {
    return {};
  }
}

export class WaitTask extends AsyncTask {
  private timeLeft: number;

  constructor(seconds: number) {
    super();
    this.timeLeft = seconds * 1000;
  }
  update(elapsedTime: number): boolean {
    this.timeLeft -= elapsedTime;
    // To the millisecond: the last digits of a sum of frames would cost one more.
    return Math.round(this.timeLeft) <= 0;
  }
}

/** Resolved manually: an asynchronous events function returns one, and resolves it with its last action. */
export class ManualTask extends AsyncTask {
  /** Undefined until it is done. */
  private outcomes: Outcomes | null | undefined;

  /** Events that wait for it go on with these outcomes, by default those of the events that resolve it; never with null. */
  resolve(outcomes: Outcomes | null = getOutcomes()): void {
    this.outcomes ??= outcomes;
  }
  update(): boolean {
    return this.outcomes !== undefined;
  }
  override take(): Outcomes | null {
    return this.outcomes ?? null;
  }
  /** What would resolve it isn't in saves: whoever waits for it goes on. */
  onRestored(): void {
    if (this.outcomes === undefined) this.resolve({});
  }
}

/** Done when a promise has settled, which may fill the outcomes first. The promise's creator handles its rejection. */
export class PromiseTask extends ManualTask {
  constructor(promise: Promise<unknown>, outcomes: Outcomes = {}) {
    super();
    const resolve = () => this.resolve(outcomes);
    promise.then(resolve, resolve);
  }
}

/** Loads objects that don't come with their scene. Done when their resources are there. */
export class PreloadTask extends AsyncTask {
  private isDone = false;

  constructor(private readonly names: readonly string[]) {
    super();
  }
  /** To call again after a load of a game that was saved meanwhile. */
  start(scene: RuntimeScene): void {
    this.isDone = false;
    const objects = this.names.flatMap((name) => scene._objects.get(name) ?? []);
    const loads = objects.map((object) => scene.game.resources.loadObject(object));
    void Promise.all(loads).then(() => {
      this.isDone = true;
    });
  }
  update(): boolean {
    return this.isDone;
  }
}

/** Done when all of its tasks are: the action of several instances. The events go on if one of the tasks lets them. */
export class TaskGroup extends AsyncTask {
  tasks: AsyncTask[] = [];
  /** Of the tasks that are done. */
  private outcomes: Outcomes | null | undefined;

  add(task: AsyncTask): void {
    this.tasks.push(task);
  }
  update(elapsedTime: number): boolean {
    this.tasks = this.tasks.filter((task) => {
      if (!task.update(elapsedTime)) return true;
      const outcomes = task.take();
      this.outcomes = outcomes ? { ...outcomes, ...this.outcomes } : (this.outcomes ?? null);
      return false;
    });
    return this.tasks.length === 0;
  }
  override take(): Outcomes | null {
    return this.outcomes === undefined ? {} : this.outcomes;
  }
}
