import type { RuntimeObject } from '../objects/RuntimeObject';
import { guard } from '../reportError';
import { living } from '../tools/lists';
import type { Variable } from '../variables/Variable';
import {
  type AsyncTask,
  getOutcomes,
  type ManualTask,
  type Outcomes,
  runWithOutcomes,
  TaskGroup,
} from './AsyncTask';

/** Lists of picked instances, each of one object. */
export type PickedObjects = Record<string, RuntimeObject[]>;
/** The variables of the events that wait, by the names that the generated code gives them. */
export type LocalVariables = Record<string, Variable>;

/** The state of a waiting event: plain data, so that a saved game can resume it. */
export interface Waiting {
  picked: PickedObjects;
  locals: LocalVariables;
}

/** The events that follow an awaited action. Objects of which nothing is picked are missing in `picked`. */
export type Continuation = (picked: PickedObjects, locals: LocalVariables) => void;

interface TaskWithCallback extends Waiting {
  task: AsyncTask;
  /** Empty for functions, which wait with all that they were given. */
  continuationId: string;
  run?: () => void;
  /** What the callers of an asynchronous function wait for. */
  ownTask?: ManualTask;
  /** Those that the events knew when they began to wait. */
  outcomes: Outcomes;
}

/** The awaited actions of a scene. */
export class AsyncTasksManager {
  tasksWithCallback: TaskWithCallback[] = [];
  /** Looked up by id instead of held by the tasks, so that hot-reloaded code resumes where the old code waits. */
  private readonly continuations = new Map<string, Continuation>();

  register(id: string, continuation: Continuation): void {
    this.continuations.set(id, continuation);
  }
  add(task: AsyncTask, continuationId: string, { picked, locals }: Waiting): void {
    this.wait({ task, continuationId, picked, locals });
  }
  addCallback(task: AsyncTask, run: () => void, ownTask?: ManualTask): void {
    this.wait({ task, continuationId: '', run, ownTask, picked: {}, locals: {} });
  }
  private wait(entry: Omit<TaskWithCallback, 'outcomes'>): void {
    entry.task.isAwaited = true;
    this.tasksWithCallback.push({ ...entry, outcomes: getOutcomes() });
  }

  /** Whether a task is such a one, or waits for one: as a group, or as the end of a function whose events wait. */
  leadsTo(task: AsyncTask, isSuch: (task: AsyncTask) => boolean): boolean {
    const leads = (each: AsyncTask) => this.leadsTo(each, isSuch);
    return (
      isSuch(task) ||
      (task instanceof TaskGroup && task.tasks.some(leads)) ||
      this.tasksWithCallback.some((inside) => inside.ownTask === task && leads(inside.task))
    );
  }

  update(elapsedTime: number): void {
    if (this.tasksWithCallback.length === 0) return;
    const tasks = this.tasksWithCallback;
    // A continuation may wait again: those tasks start with the next frame.
    this.tasksWithCallback = [];
    const waiting = tasks.filter((entry) => {
      if (!entry.task.update(elapsedTime)) return true;
      const outcomes = entry.task.take();
      if (outcomes)
        guard('An event failed after it had waited', () =>
          runWithOutcomes({ ...entry.outcomes, ...outcomes }, () => this.continue(entry)),
        );
      else entry.ownTask?.resolve(null);
      return false;
    });
    this.tasksWithCallback = [...waiting, ...this.tasksWithCallback];
  }
  private continue({ run, continuationId, picked, locals }: TaskWithCallback): void {
    if (run) {
      run();
      return;
    }
    // By the names that the objects have now: an update of the game or a hot reload can have changed those in the code.
    const livingPicks: PickedObjects = Object.create(null);
    for (const objects of Object.values(picked).map(living)) {
      const [first] = objects;
      if (first) livingPicks[first.name] = objects;
    }
    this.continuations.get(continuationId)?.(livingPicks, locals);
  }
}
