/** Something that takes time, which events can wait for. */
export abstract class AsyncTask {
  /** Asked once a frame: true once it is done. `elapsedTime` is in milliseconds. */
  abstract update(elapsedTime: number): boolean;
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

/** Done when it is told so: what an asynchronous events function gives, and ends with its last action. */
export class ManualTask extends AsyncTask {
  private isDone = false;

  resolve(): void {
    this.isDone = true;
  }
  update(): boolean {
    return this.isDone;
  }
}

/** Done when a promise settled. What made the promise handles its failure. */
export class PromiseTask extends ManualTask {
  constructor(promise: Promise<unknown>) {
    super();
    const resolve = () => this.resolve();
    promise.then(resolve, resolve);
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
