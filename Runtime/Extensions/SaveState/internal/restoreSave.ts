import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import {
  type AsyncTask,
  CustomRuntimeObject,
  followEvents,
  getInitialVariables,
  type InstanceContainer,
  type Layer,
  PreloadTask,
  type RuntimeGame,
  type RuntimeObject,
  type RuntimeScene,
  type Saved,
  savedSceneStates,
  TaskGroup,
  type Variable,
  type VariablesContainer,
  type Waits,
} from '@runtime/engine';
import { FieldReader, type SavedFields } from '../../internal/savedFields';
import { comparePlaces, followObject, isWhereItWas, type Place } from './followPlaces';
import { followFields, followUpdate } from './followUpdate';
import { getInitialFields, getInitialState, getInitialValue } from './initialStates';
import {
  configuration,
  defaultProfile,
  findConfigured,
  getObjectProfiles,
  getPlacedProfiles,
  type IsLoaded,
  makeLoadFilter,
} from './profiles';
import {
  type Container,
  getContainers,
  holdsSave,
  type InitialState,
  type SavedLayer,
  type SavedObject,
  type SavedScene,
  type SavedVariable,
  type SavedVariables,
  type SaveState,
} from './SaveState';

/** Returns the profiles of all that the save holds. */
const listProfiles = ({ data, variables, scenes }: SaveState): string[][] =>
  [
    data,
    ...scenes.flatMap((scene) => [scene.data, ...scene.objects]),
    ...[variables, ...scenes.map((scene) => scene.variables)].flatMap((each) => Object.values(each).flat()),
  ].flatMap((saved) => (saved?.profiles ? [saved.profiles] : []));

/** Older saves lack the functions that instances ran: a group that waited for them has lost its tasks. */
const canResume = ({ task }: Waits[number]): boolean => !(task instanceof TaskGroup) || 'tasks' in task;

/** With the children of custom objects. */
const listInstances = (container: InstanceContainer): RuntimeObject[] =>
  container
    .getAllInstances()
    .flatMap((object) => [
      object,
      ...(object instanceof CustomRuntimeObject ? listInstances(object.children) : []),
    ]);

/** Those that don't come with their scene: the actions that had preloaded them don't run again. */
async function loadObjects(
  game: RuntimeGame,
  scene: SavedScene,
  initialStates: readonly InitialState[],
  isLoaded: IsLoaded,
): Promise<void> {
  const saved = scene.objects.filter(({ profiles }) => isLoaded(profiles));
  const isSaved = ({ name, persistentUuid }: ObjectData) =>
    saved.some(
      (object) =>
        object.name === name || initialStates[object.initial ?? -1]?.persistentUuid === persistentUuid,
    );
  const missing = (game.findScene(scene.name)?.objects ?? []).filter(
    (object) => !game.resources.isObjectLoaded(object) && isSaved(object),
  );
  await Promise.all(missing.map((object) => game.resources.loadObject(object)));
}

/** Rejects before it has changed anything when the save doesn't fit the game. `task` is what events wait for. */
export async function restoreSave(
  game: RuntimeGame,
  save: SaveState,
  askedProfiles: string[],
  restartsScenes: boolean,
  task?: AsyncTask,
): Promise<void> {
  const isLoaded = makeLoadFilter(save.profiles, askedProfiles);
  if (!listProfiles(save).some(isLoaded))
    throw new Error(`it holds nothing of the profiles ${askedProfiles.join(', ')}`);
  const stack = game.getSceneStack();
  const areOtherScenes = () =>
    stack._stack.length !== save.scenes.length ||
    stack._stack.some((scene, index) => scene.getName() !== save.scenes[index]?.name);
  // A profile of a few things, such as settings, takes the player to no other scene.
  const isWholeGame = [save.profiles, askedProfiles].every((names) => names.includes(defaultProfile));
  const opensScenes = () => restartsScenes || (isWholeGame && areOtherScenes());
  const missing = save.scenes.find(({ name }) => !game.findScene(name));
  if (missing) throw new Error(`the game has no scene "${missing.name}"`);
  const hasData = !!save.data && isLoaded(save.data.profiles);

  if (hasData) await game.sounds.preparePlaybacks(save.data!.playbacks);
  for (const [index, scene] of save.scenes.entries())
    if (opensScenes() || stack._stack[index]?.getName() === scene.name)
      await loadObjects(game, scene, save.initialStates ?? [], isLoaded);
  for (const { name } of opensScenes() ? save.scenes : []) {
    const data = game.findScene(name)!;
    if (!game.resources.isSceneLoaded(data)) await game.loadScene(data);
    if (!game.resources.isSceneLoaded(data)) throw new Error(`the events of "${name}" can't be loaded`);
  }

  if (opensScenes()) {
    stack.clear();
    for (const { name } of save.scenes) stack.push(name);
  }
  const requests = new Map(stack._stack.map((scene) => [scene, scene.request]));
  const restoration = new Restoration(game, isLoaded, task, save.initialStates ?? []);
  for (const [index, saved] of save.scenes.entries()) {
    const scene = stack._stack[index];
    if (scene?.getName() === saved.name) restoration.addScene(scene, saved, index);
  }
  restoration.addContainers(game, 'game', save.variables, hasData);
  restoration.finish();
  // The events of deleted objects can take that for the end of the level.
  for (const [scene, request] of requests) scene.request = request;
  if (!hasData) return;
  game.sounds.setGlobalVolume(save.data!.volume);
  game.sounds.restorePlaybacks(save.data!.playbacks, stack._stack);
  game.showCursor(save.data!.isCursorShown ?? game.isCursorShown());
}

/**
 * First all objects are created, since that runs events. Then variables are read, then fields, which can name both. What
 * an update has added to the game comes last, as if it had come while the game ran.
 */
class Restoration {
  private readonly objects = new Map<number, RuntimeObject>();
  private readonly containers = new Map<string, VariablesContainer>();
  private readonly variableSteps: (() => void)[] = [];
  private readonly fieldSteps: (() => void)[] = [];
  private readonly additions: (() => void)[] = [];
  private readonly reader = new FieldReader(this.objects, ([key = '', name = '', ...children]) => {
    const root = this.containers.get(key)?.get(name);
    return root && children.reduce((parent, child) => parent.getChild(child), root);
  });

  constructor(
    private readonly game: RuntimeGame,
    private readonly isLoaded: IsLoaded,
    private readonly task: AsyncTask | undefined,
    private readonly initialStates: readonly InitialState[],
  ) {}

  addScene(
    scene: RuntimeScene,
    { objects, placed, variables, data, frame = scene.getFrameNumber() }: SavedScene,
    index: number,
  ): void {
    const { isLoaded, reader } = this;
    const hasData = !!data && isLoaded(data.profiles);
    const states = Object.entries(hasData ? data.extensions : {}).flatMap(([name, state]) => {
      const current: Saved | undefined = savedSceneStates.get(name)?.(scene);
      return current ? [{ current, state }] : [];
    });
    this.additions.push(...states.flatMap(({ current }) => current.keepUnsaved?.() ?? []));
    const saved = objects.filter((object) => isLoaded(object.profiles));
    const isPlaced = (instance: InstanceData) => {
      const object = scene._objects.get(instance.name);
      return !!object && isLoaded(getPlacedProfiles(object, instance));
    };
    this.replaceObjects(scene, saved, placed, isPlaced, (object) => isLoaded(getObjectProfiles(object)));
    this.addContainers(scene, `scene ${index}`, variables, hasData);
    if (!hasData) {
      this.fieldSteps.push(() => this.shiftTriggers(scene, scene.getFrameNumber() - frame, 'loaded'));
      return;
    }
    this.addLayers(scene, data.layers);
    this.fieldSteps.push(() => {
      const frameBefore = scene.getFrameNumber();
      reader.read(scene, data);
      this.shiftTriggers(scene, scene.getFrameNumber() - frameBefore, 'others');
      if (scene.backgroundColor === data.background) scene.resetBackgroundColor();
      const tasks = scene._asyncTasksManager;
      // What waits for the load, also in a function or for one, goes on after it.
      const kept = tasks.tasksWithCallback.filter(({ task }) =>
        tasks.leadsTo(task, (each) => each === this.task),
      );
      const saved = (reader.decode(data.waits) as Waits).filter(canResume);
      for (const { task } of saved) if (task instanceof PreloadTask) task.start(scene);
      tasks.tasksWithCallback = [...kept, ...followEvents(scene, saved, data.eventHashes)];
      for (const { current, state } of states) reader.read(current, state);
    });
  }

  /** For objects that come from other frames than their scene: the loaded ones if it goes on, or else those that stay. */
  private shiftTriggers(scene: RuntimeScene, frames: number, which: 'loaded' | 'others'): void {
    const loaded = new Set(this.objects.values());
    for (const object of listInstances(scene)) {
      if (loaded.has(object) !== (which === 'loaded')) continue;
      if (object instanceof CustomRuntimeObject) object.onceTriggers?.shift(frames);
      for (const behavior of object.behaviors) behavior.onceTriggers?.shift(frames);
    }
  }

  private replaceObjects(
    container: InstanceContainer,
    saved: SavedObject[],
    placed: readonly InstanceData[] | undefined,
    isAdded = (_: InstanceData) => true,
    isReplaced = (_: RuntimeObject) => true,
  ): void {
    const placedNow = container.getPlacedInstances();
    const { places, added } = comparePlaces(placed ?? placedNow, placedNow);
    const made = new Set<RuntimeObject>();
    const deleteOthers = () => {
      for (const object of container.getAllInstances())
        if (!made.has(object) && isReplaced(object)) object.deleteFromScene();
    };
    deleteOthers();
    const declared = container._objects.values();
    const namesById = new Map(declared.map(({ name, persistentUuid }) => [persistentUuid, name]));
    for (const entry of saved) {
      const initial = this.initialStates[entry.initial ?? -1];
      const id = initial?.persistentUuid;
      // Objects can share an id, as in projects that were edited as text: one that still has its name keeps it.
      const isRenamed = id && container._objects.get(entry.name)?.persistentUuid !== id;
      const name = (isRenamed && namesById.get(id)) || entry.name;
      // The game may have lost an object since the save was made.
      if (!container._objects.has(name)) continue;
      const place = places.get(entry.fields['persistentUuid']);
      if (place && !place.now && isWhereItWas(entry, place)) continue;
      const { x, y, layer } = entry.fields as { x: number; y: number; layer: string };
      const object = container.createObject(name, { x, y, layer });
      if (!object) continue;
      made.add(object);
      // One that is of another type now starts anew at its place.
      if (!initial || initial.type === object.type) this.addObject(object, entry, initial, place);
    }
    // This deletes the objects that the events of creations and deletions have just made.
    deleteOthers();
    this.additions.push(() => container.createInstances(added.filter(isAdded)));
  }
  private addObject(
    object: RuntimeObject,
    saved: SavedObject,
    initial: InitialState | undefined,
    place: Place | undefined,
  ): void {
    this.objects.set(saved.id, object);
    this.addVariables(
      [`object ${saved.id}`, object.getVariables(), getInitialVariables(object.data, place?.now)],
      saved.variables,
      true,
    );
    for (const state of saved.behaviors) {
      const behavior = object.behaviors.find(({ name }) => name === state.name);
      behavior?.activate(state.isActive);
      if (!behavior) continue;
      this.fieldSteps.push(() => {
        const now = getInitialState(object).behaviors[state.name];
        const fields = followFields(state.fields, initial?.behaviors[state.name], now);
        this.reader.read(behavior, { ...state, fields });
      });
    }
    this.fieldSteps.push(() => {
      this.readWithEffects(object, followObject(object, saved, initial, place));
      object.showAgain();
    });
    // After its properties, which it passes to its children: events may have changed those since.
    if (object instanceof CustomRuntimeObject && saved.inside) {
      this.replaceObjects(object.children, saved.inside.objects, initial?.placed);
      this.addLayers(object.children, saved.inside.layers);
    }
  }
  private addLayers(container: InstanceContainer, layers: SavedLayer[]): void {
    for (const saved of layers) {
      if (!container.hasLayer(saved.name)) continue;
      const layer = container.getLayer(saved.name);
      this.fieldSteps.push(() => {
        const before = saved.data && getInitialFields(layer, saved.data);
        const fields = followFields(saved.fields, before, getInitialFields(layer, layer.data));
        this.readWithEffects(layer, { ...saved, fields });
      });
    }
  }
  /** The save lacks the effects that the game has got since. */
  private readWithEffects(owner: RuntimeObject | Layer, saved: SavedFields): void {
    this.reader.read(owner, saved);
    for (const effect of owner.data.effects ?? [])
      if (!owner.effects.has(effect.name)) owner.effects.add(effect);
  }

  addContainers(
    owner: RuntimeGame | RuntimeScene,
    key: string,
    saved: SavedVariables,
    hasData: boolean,
  ): void {
    for (const container of getContainers(owner, this.game, key))
      this.addVariables(container, saved[container[0]] ?? [], hasData);
  }
  /** In place: the code of events holds the variables. */
  private addVariables(
    [key, container, declared]: Container,
    saved: SavedVariable[],
    hasData: boolean,
  ): void {
    this.containers.set(key, container);
    this.variableSteps.push(() => {
      for (const { name, path = [], value, initial, profiles } of saved) {
        const variable = path.reduce((parent, child) => parent.getChild(child), container.get(name));
        const own = configuration.variables.get(variable) ?? profiles;
        if (holdsSave(variable) || (own ? !this.isLoaded(own) : !hasData)) continue;
        if (own) configuration.variables.set(variable, own);
        const apart = findConfigured(variable);
        const now = getInitialValue(declared, name);
        // What the project doesn't declare, or didn't, is up to events.
        const isDeclared = initial !== undefined && now !== undefined;
        variable.fromObject(this.reader.decode(isDeclared ? followUpdate(value, initial, now)! : value));
        for (const [way, child] of apart) this.putBack(variable, way, child);
      }
    });
  }

  /** What has profiles of its own stays, unless an older save has it in the value of the whole. */
  private putBack(variable: Variable, path: string[], child: Variable): void {
    const name = path.at(-1)!;
    const parent = path.slice(0, -1).reduce((each, step) => each.getChild(step), variable);
    if (parent.hasChild(name) && this.isLoaded(configuration.variables.get(child)!))
      child.copyFrom(parent.getChild(name));
    parent.castTo('structure');
    parent._children[name] = child;
  }

  finish(): void {
    for (const step of [...this.variableSteps, ...this.fieldSteps]) step();
    this.reader.finish();
    for (const add of this.additions) add();
  }
}
