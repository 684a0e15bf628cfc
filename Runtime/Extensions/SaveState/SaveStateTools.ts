/*
 * Carries out the save state actions of events and answers the conditions about them. An action
 * passes its work to run, which appends it to one queue and returns a task that events can wait
 * for. When the work ends, its outcome goes into comingOutcomes, and the start of the next frame
 * moves it to outcomes, where the conditions look. The queue, the outcomes and the last check
 * belong to the module, so all scenes share them.
 */
import {
  getOutcomes,
  type Outcomes,
  PromiseTask,
  type RuntimeScene,
  registerExtensionCallbacks,
  type Variable,
} from '@runtime/engine';
import { createSave } from './internal/createSave';
import { configuration, makeProfiles, readProfiles } from './internal/profiles';
import { restoreSave } from './internal/restoreSave';
import { parseSave, stringifySave } from './internal/SaveState';
import { deleteSave, findSave, listSaves, readSave, writeSave } from './internal/saveStorage';

type Operation = 'save' | 'load' | 'delete' | 'duplicate' | 'check' | 'list';
type Outcome = `${Operation} ${'succeeded' | 'failed'}`;

/** An outcome is seen by the events of one frame: the next that starts. */
let comingOutcomes = new Set<Outcome>();
/**
 * What the conditions of the current frame see.
 */
let outcomes = new Set<Outcome>();
registerExtensionCallbacks('SaveState', {
  onScenePreEvents() {
    // A save that ends during frame 1 is seen in frame 2, and frame 3 swaps in an empty set. With
    // both sets empty there is nothing to swap.
    if (outcomes.size + comingOutcomes.size > 0) [outcomes, comingOutcomes] = [comingOutcomes, new Set()];
  },
});

/**
 * Times in milliseconds from performance.now(). Failures leave them as they are.
 */
const lastSuccesses = new Map<Operation, number>();
interface Check {
  name: string;
  exists: boolean;
}
let lastCheck: Check = { name: '', exists: false };
/** Several can end in one frame: events that have waited for one ask about that. */
const getCheck = () => (getOutcomes()['Check save'] as Check | undefined) ?? lastCheck;

/** Operations run in the order of their actions, so that a load finds what was saved just before. */
let queue = Promise.resolve();
function run(operation: Operation, work: () => Promise<unknown>, results?: Outcomes): PromiseTask {
  // Handles success and failure alike, so the queue itself never stays rejected: after a failed
  // load, the next operation still runs.
  queue = queue.then(work).then(
    () => {
      comingOutcomes.add(`${operation} succeeded`);
      lastSuccesses.set(operation, performance.now());
    },
    (error) => {
      comingOutcomes.add(`${operation} failed`);
      // Not an error of the game: events handle it, such as when there is no save yet.
      console.log(`[SaveState] The ${operation} failed: ${error instanceof Error ? error.message : error}.`);
    },
  );
  return new PromiseTask(queue, results);
}

/** The state is taken at the end of the frame, when no event is half done. */
function save(scene: RuntimeScene, profiles: string, store: (text: string) => unknown): PromiseTask {
  // Holds the promise of the first call to take, so that whichever caller comes first fixes the
  // state and the others get the same text.
  let text: Promise<string> | undefined;
  // Being async, it turns an error while creating the save into a rejection, which run reports as
  // a failed save.
  const write = async () => stringifySave(createSave(scene.getGame(), readProfiles(profiles)));
  const take = () => (text ??= write());
  scene.runAtEndOfStep(take);
  // A scene that is being paused or unloaded has no next step, and later operations wait for this one.
  queueMicrotask(take);
  // Storing may wait behind earlier operations, but the text is still the one taken in this frame.
  return run('save', async () => store(await take()));
}

function load(
  scene: RuntimeScene,
  read: () => string | Promise<string>,
  profiles: string,
  restartsScenes: boolean,
): PromiseTask {
  // The work can name the task that is still being assigned, because the queue starts it in a
  // later microtask at the earliest. The save is also read only then, after earlier operations
  // have written theirs.
  const task = run('load', async () =>
    restoreSave(scene.getGame(), parseSave(await read()), readProfiles(profiles), restartsScenes, task),
  );
  return task;
}

const has = (outcome: Outcome) => (): boolean => outcomes.has(outcome);

/**
 * Gives -1 as long as the operation has never succeeded. A success 2500 ms ago gives 2.5.
 */
const getSecondsSince = (operation: Operation) => (): number => {
  const time = lastSuccesses.get(operation);
  return time === undefined ? -1 : (performance.now() - time) / 1000;
};

export const saveState = {
  createGameSaveStateInVariable: (scene: RuntimeScene, variable: Variable, profiles: string) =>
    save(scene, profiles, (text) => variable.setString(text)),
  createGameSaveStateInStorage: (scene: RuntimeScene, name: string, profiles: string) =>
    save(scene, profiles, (text) => writeSave(name, text)),
  restoreGameSaveStateFromVariable: (
    scene: RuntimeScene,
    variable: Variable,
    profiles: string,
    restartsScenes: boolean,
  ) => load(scene, () => variable.getAsString(), profiles, restartsScenes),
  restoreGameSaveStateFromStorage: (
    scene: RuntimeScene,
    name: string,
    profiles: string,
    restartsScenes: boolean,
  ) => load(scene, () => readSave(name), profiles, restartsScenes),
  deleteSaveFromStorage: (_scene: RuntimeScene, name: string) => run('delete', () => deleteSave(name)),
  // Reads when its turn comes, so it can copy a save that an action just before it has written.
  duplicateSaveInStorage: (_scene: RuntimeScene, name: string, newName: string) =>
    run('duplicate', async () => writeSave(newName, await readSave(name))),
  checkSaveExistsInStorage(_scene: RuntimeScene, name: string, variable: Variable): PromiseTask {
    // The task gets this object now, and the work fills it in later, so events that wait for the
    // task find the finished answer in it.
    const check = { name, exists: false };
    const work = async () => {
      // A lookup that fails counts as a save that doesn't exist, so the check still succeeds.
      check.exists = !!(await findSave(name).catch(() => undefined));
      lastCheck = check;
      variable.setBoolean(check.exists);
    };
    return run('check', work, { 'Check save': check });
  },
  // If the saves can't be listed, the variable gets an empty list and the operation still
  // succeeds.
  listSavesInVariable: (_scene: RuntimeScene, variable: Variable) =>
    run('list', async () => variable.fromObject(await listSaves().catch(() => []))),

  hasSaveJustSucceeded: has('save succeeded'),
  hasSaveJustFailed: has('save failed'),
  hasLoadJustSucceeded: has('load succeeded'),
  hasLoadJustFailed: has('load failed'),
  hasDeleteJustSucceeded: has('delete succeeded'),
  hasDeleteJustFailed: has('delete failed'),
  hasDuplicateJustSucceeded: has('duplicate succeeded'),
  hasDuplicateJustFailed: has('duplicate failed'),
  hasCheckJustCompleted: has('check succeeded'),
  hasListJustCompleted: has('list succeeded'),
  // Uses the same check as the name below, so the two belong together even when several checks end
  // in one frame.
  doesCheckedSaveExist: () => getCheck().exists,
  getLastCheckedSaveName: () => getCheck().name,
  getSecondsSinceLastSave: getSecondsSince('save'),
  getSecondsSinceLastLoad: getSecondsSince('load'),

  setVariableSaveConfiguration(
    _scene: RuntimeScene,
    variable: Variable,
    isInDefault: boolean,
    profiles: string,
  ): void {
    // Kept for this variable object, not for its name. Setting it again replaces the earlier
    // choice.
    configuration.variables.set(variable, makeProfiles(isInDefault, profiles));
  },
  setGameDataSaveConfiguration(_scene: RuntimeScene, isInDefault: boolean, profiles: string): void {
    configuration.game = makeProfiles(isInDefault, profiles);
  },
  setSceneDataSaveConfiguration(
    _scene: RuntimeScene,
    sceneName: string,
    isInDefault: boolean,
    profiles: string,
  ): void {
    // Kept by name, so it needs no running scene with that name.
    configuration.scenes.set(sceneName, makeProfiles(isInDefault, profiles));
  },
};
