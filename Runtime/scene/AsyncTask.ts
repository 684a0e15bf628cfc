/**
 * How the actions ended that events have waited for, by the name of the action: null if other events got what it gave. The
 * same action may have run again since. Plain data, because events that wait again are saved with it.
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
  /** Called once it is done, for each event that waits. */
  take(): Outcomes {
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
    return this.timeLeft <= 0;
  }
}

/** Resolved manually: an asynchronous events function returns one, and resolves it with its last action. */
export class ManualTask extends AsyncTask {
  /** Undefined until it is done. */
  private outcomes: Outcomes | undefined;

  /** Whoever waits for it knows what the events know that resolve it. */
  resolve(outcomes = getOutcomes()): void {
    this.outcomes = outcomes;
  }
  update(): boolean {
    return this.outcomes !== undefined;
  }
  override take(): Outcomes {
    return this.outcomes ?? {};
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

/** Done when all of its tasks are: the action of several instances. */
export class TaskGroup extends AsyncTask {
  private tasks: AsyncTask[] = [];
  /** Of the tasks that are done. What one of them got counts for all. */
  private readonly outcomes: Record<string, unknown> = {};

  add(task: AsyncTask): void {
    this.tasks.push(task);
  }
  update(elapsedTime: number): boolean {
    this.tasks = this.tasks.filter((task) => {
      if (!task.update(elapsedTime)) return true;
      for (const [name, outcome] of Object.entries(task.take())) this.outcomes[name] ??= outcome;
      return false;
    });
    return this.tasks.length === 0;
  }
  override take(): Outcomes {
    return this.outcomes;
  }
}
