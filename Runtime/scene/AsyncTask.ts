/** An asynchronous task that events can await. */
export abstract class AsyncTask {
  /** Polled once a frame: true once it is done. `elapsedTime` is in milliseconds. */
  abstract update(elapsedTime: number): boolean;
  /** Called once it is done, for each event that waits. False if the events after it must not run. */
  take(): boolean {
    return true;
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
  private isDone = false;

  resolve(): void {
    this.isDone = true;
  }
  update(): boolean {
    return this.isDone;
  }
}

/** Done when a promise has settled. The promise's creator handles its rejection. */
export class PromiseTask extends ManualTask {
  constructor(promise: Promise<unknown>) {
    super();
    const resolve = () => this.resolve();
    promise.then(resolve, resolve);
  }
}

/** Gives something: of all the events that wait for it, only the first go on. */
export class GivingTask extends PromiseTask {
  private isTaken = false;

  override take(): boolean {
    const isFirst = !this.isTaken;
    this.isTaken = true;
    return isFirst;
  }
}

/** Done when all of its tasks are: the action of several instances. */
export class TaskGroup extends AsyncTask {
  private tasks: AsyncTask[] = [];

  add(task: AsyncTask): void {
    this.tasks.push(task);
  }
  update(elapsedTime: number): boolean {
    this.tasks = this.tasks.filter((task) => !task.update(elapsedTime));
    return this.tasks.length === 0;
  }
}
