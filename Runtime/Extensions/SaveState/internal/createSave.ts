import type { InstanceData, VariableData } from '@core/tables/savedFormat';
import {
  type AsyncTask,
  CustomRuntimeObject,
  eventHashes,
  getInitialVariables,
  type InstanceContainer,
  ManualTask,
  type RuntimeGame,
  type RuntimeObject,
  type RuntimeScene,
  readBackground,
  savedSceneStates,
  type Variable,
  type VariablesContainer,
} from '@runtime/engine';
import { type Encoded, FieldWriter, type VariablePath } from '../../internal/savedFields';
import { getInitialState, getInitialValue } from './initialStates';
import {
  configuration,
  defaultProfile,
  findConfigured,
  getObjectProfiles,
  getPlacedProfiles,
  overlap,
} from './profiles';
import {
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

function findVariablePaths(game: RuntimeGame): Map<Variable, VariablePath> {
  const paths = new Map<Variable, VariablePath>();
  function addVariable(variable: Variable, path: VariablePath): void {
    paths.set(variable, path);
    const names = variable.getChildNames();
    for (const [index, child] of variable.getChildren().entries())
      addVariable(child, [...path, names[index] ?? String(index)]);
  }
  function addContainer([key, { _variables }]: readonly [string, VariablesContainer, ...unknown[]]): void {
    for (const name of _variables.names()) addVariable(_variables.get(name)!, [key, name]);
  }
  function addObjects(container: InstanceContainer): void {
    for (const object of container.getAllInstances()) {
      addContainer([`object ${object.id}`, object.getVariables()]);
      if (object instanceof CustomRuntimeObject) addObjects(object.children);
    }
  }
  getContainers(game, game, 'game').forEach(addContainer);
  for (const [index, scene] of game.getSceneStack()._stack.entries()) {
    getContainers(scene, game, `scene ${index}`).forEach(addContainer);
    addObjects(scene);
  }
  return paths;
}

export function createSave(game: RuntimeGame, profiles: string[]): SaveState {
  if (!game.getSceneStack().getCurrentScene()) throw new Error('no scene is playing');
  // Most games have no field that holds a variable.
  let paths: Map<Variable, VariablePath> | undefined;
  const writer = new FieldWriter((variable) => {
    paths ??= findVariablePaths(game);
    return paths.get(variable);
  });

  /** Without the children that have entries of their own. */
  const readValue = (variable: Variable): unknown => {
    if (variable.getType() !== 'structure') return variable.toObject();
    const names = variable
      .getChildNames()
      .filter((name) => !configuration.variables.has(variable.getChild(name)));
    return Object.fromEntries(names.map((name) => [name, readValue(variable.getChild(name))]));
  };
  const saveVariables = (
    { _variables }: VariablesContainer,
    declared: readonly VariableData[] | undefined,
    inherited = profiles,
  ): SavedVariable[] =>
    Object.entries(_variables.items).flatMap(([name, root]) =>
      [[undefined, root] as const, ...findConfigured(root)].flatMap(([path, variable]) => {
        const own = configuration.variables.get(variable);
        if (holdsSave(variable) || !overlap(own ?? inherited, profiles)) return [];
        const value = writer.encode(readValue(variable)) ?? null;
        const initial = path ? undefined : getInitialValue(declared, name);
        return { name, path, value, initial, profiles: own };
      }),
    );
  const saveContainers = (
    owner: RuntimeGame | RuntimeScene,
    key: string,
    inherited: string[],
  ): SavedVariables =>
    Object.fromEntries(
      getContainers(owner, game, key).map(([name, container, declared]) => [
        name,
        saveVariables(container, declared, inherited),
      ]),
    );
  const saveLayers = (container: InstanceContainer): SavedLayer[] =>
    container.getLayers().map((layer) => ({ name: layer.name, data: layer.data, ...writer.write(layer) }));

  const initialStates = new Map<InitialState, number>();
  function noteInitialState(object: RuntimeObject): number {
    const state = getInitialState(object);
    if (!initialStates.has(state)) initialStates.set(state, initialStates.size);
    return initialStates.get(state)!;
  }
  const saveObject = (object: RuntimeObject, placed?: InstanceData): SavedObject => ({
    id: object.id,
    name: object.name,
    initial: noteInitialState(object),
    profiles: getObjectProfiles(object),
    variables: saveVariables(object.getVariables(), getInitialVariables(object.data, placed)),
    behaviors: object.behaviors.map((behavior) => ({
      name: behavior.name,
      isActive: behavior.activated(),
      ...writer.write(behavior),
    })),
    ...writer.write(object),
    inside:
      object instanceof CustomRuntimeObject
        ? { objects: saveObjects(object.children), layers: saveLayers(object.children) }
        : undefined,
  });

  function saveObjects(container: InstanceContainer, isSaved = (_: RuntimeObject) => true): SavedObject[] {
    const placed = new Map(container.getPlacedInstances().map((each) => [each.persistentUuid, each]));
    const saved = container.getAllInstances().filter(isSaved);
    return saved.map((object) => saveObject(object, placed.get(object.persistentUuid)));
  }

  /**
   * What waits inside a function, or for a promise such as that of this save, can't be resumed. The scene's events that wait
   * for a function go on after the load, unless it waits for a promise, or for good because its events have not ended it.
   */
  function saveWaits({ _asyncTasksManager: tasks }: RuntimeScene): Encoded[] {
    const isEndless = (task: AsyncTask) =>
      task instanceof ManualTask &&
      !task.update() &&
      !tasks.tasksWithCallback.some(({ ownTask }) => ownTask === task);
    const isLost = (task: AsyncTask) => isEndless(task) || writer.encode(task) === undefined;
    return tasks.tasksWithCallback
      .filter(({ run, task }) => !run && !tasks.leadsTo(task, isLost))
      .flatMap((wait) => writer.encode(wait) ?? []);
  }

  function saveScene(scene: RuntimeScene, index: number): SavedScene {
    const dataProfiles = configuration.scenes.get(scene.getName()) ?? [defaultProfile];
    return {
      name: scene.getName(),
      frame: scene.getFrameNumber(),
      objects: saveObjects(scene, (object) => overlap(getObjectProfiles(object), profiles)),
      placed: scene.getPlacedInstances().filter((instance) => {
        const object = scene._objects.get(instance.name);
        return object && overlap(getPlacedProfiles(object, instance), profiles);
      }),
      variables: saveContainers(scene, `scene ${index}`, dataProfiles),
      data: overlap(dataProfiles, profiles)
        ? {
            profiles: dataProfiles,
            ...writer.write(scene),
            background: readBackground(scene.data),
            layers: saveLayers(scene),
            waits: saveWaits(scene),
            extensions: Object.fromEntries(
              [...savedSceneStates].map(([name, getState]) => [name, writer.write(getState(scene))]),
            ),
            eventHashes: eventHashes.get(scene.getName()),
          }
        : undefined,
    };
  }

  return {
    profiles,
    scenes: game.getSceneStack()._stack.map(saveScene),
    initialStates: [...initialStates.keys()],
    variables: saveContainers(game, 'game', configuration.game),
    data: overlap(configuration.game, profiles)
      ? {
          profiles: configuration.game,
          volume: game.sounds.getGlobalVolume(),
          playbacks: game.sounds.getPlaybacks(game.getSceneStack()._stack),
          isCursorShown: game.isCursorShown(),
        }
      : undefined,
  };
}
