import type { RuntimeObject } from '../objects/RuntimeObject';
import type { VariablesContainer } from '../variables/VariablesContainer';
import type { AsyncTask } from './AsyncTask';

/** The picked instances by the name that the generated code gives them. */
export type PickedObjects = Record<string, RuntimeObject[]>;

/** What is kept of an event while it waits: plain data, so that a saved game can go on with it. */
export interface Waiting {
  picked: PickedObjects;
  locals: VariablesContainer[];
}

/** The events that follow an awaited action. */
export type Continuation = (picked: PickedObjects, locals: VariablesContainer[]) => void;

interface TaskWithCallback extends Waiting {
  task: AsyncTask;
  continuationId: string;
}

/** The actions of a scene that events wait for. */
export class AsyncTasksManager {
  tasksWithCallback: TaskWithCallback[] = [];
  /** Found by id and not held by the tasks: reloaded code goes on where the old code waits. */
  private readonly continuations = new Map<string, Continuation>();

  register(id: string, continuation: Continuation): void {
    this.continuations.set(id, continuation);
  }
  add(task: AsyncTask, continuationId: string, { picked, locals }: Waiting): void {
    this.tasksWithCallback.push({ task, continuationId, picked, locals });
  }

  update(elapsedTime: number): void {
    if (this.tasksWithCallback.length === 0) return;
    const tasks = this.tasksWithCallback;
    // A continuation may wait again: those tasks start with the next frame.
    this.tasksWithCallback = [];
    const waiting = tasks.filter((entry) => {
      if (!entry.task.update(elapsedTime)) return true;
      const living: PickedObjects = {};
      for (const [name, objects] of Object.entries(entry.picked))
        living[name] = objects.filter((object) => !object.wasDeleted());
      this.continuations.get(entry.continuationId)?.(living, entry.locals);
      return false;
    });
    this.tasksWithCallback = [...waiting, ...this.tasksWithCallback];
  }
}
