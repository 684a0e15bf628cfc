import type { GameData, InstanceData, LayerData, ObjectData, SceneData } from '@core/tables/savedFormat';
import { forgetReportedErrors, type RuntimeGame, type RuntimeScene } from '../../engine';
import type { RuntimeOptions } from '../../options';
import { moveChangedInstance } from './moveChangedInstance';
import { reloadData, reloadScripts } from './reloadScripts';

export interface HotReloadRequest {
  shouldReloadResources: boolean;
  /** Whether there are changes that only a new page can bring. */
  isRestartNeeded?: boolean;
  /** By default, the game loads what has changed of it. */
  projectData?: GameData;
  runtimeGameOptions: RuntimeOptions;
}

/** `error` and `fatal` tell the editor that only a restart shows all changes. */
export interface HotReloadLog {
  kind: 'info' | 'warning' | 'error' | 'fatal';
  message: string;
}

const isSame = (first: unknown, second: unknown): boolean => JSON.stringify(first) === JSON.stringify(second);

const needs3D = ({ scriptFiles = [] }: RuntimeOptions): boolean =>
  scriptFiles.some(({ path }) => path.endsWith('vnrt-3d.js'));

/**
 * Applies the changed project to the running game. What players have done stays: only what was changed in the editor
 * changes in the game.
 */
export async function hotReload(
  game: RuntimeGame,
  request: HotReloadRequest,
  updateScenes: (
    game: RuntimeGame,
    old: GameData,
    logs: HotReloadLog[],
    options: RuntimeOptions,
  ) => void = updateRunningScenes,
): Promise<HotReloadLog[]> {
  const logs: HotReloadLog[] = [];
  const wasPaused = game.isPaused();
  game.pause(true);
  try {
    const old = game.data;
    const { runtimeGameOptions } = request;
    forgetReportedErrors();
    if (needs3D(runtimeGameOptions) && !needs3D(game.options))
      logs.push({ kind: 'error', message: 'The game has to start again to be seen in three dimensions.' });
    if (request.isRestartNeeded)
      logs.push({
        kind: 'error',
        message: 'The game has to start again to run the scripts that have changed.',
      });
    await reloadScripts(game.options, runtimeGameOptions, logs);
    const data = request.projectData ?? (await reloadData(game.options, runtimeGameOptions));
    game.options = { ...game.options, ...runtimeGameOptions };
    game.data = data;
    await reloadResources(game, request.shouldReloadResources);
    game._variables.updateFrom(old.variables, data.variables);
    updateExtensionVariables(game, old, data);
    updateScenes(game, old, logs, runtimeGameOptions);
  } catch (error) {
    logs.push({ kind: 'fatal', message: `The changes could not be taken over: ${error}` });
  }
  game.pause(wasPaused);
  // Also tells the editor whether the game is paused: it may have asked while the reload had paused it.
  game.showSceneSettings();
  return logs;
}

const getSize = ({ properties: { windowWidth, windowHeight } = {} }: GameData) => [windowWidth, windowHeight];

function updateRunningScenes(game: RuntimeGame, old: GameData, logs: HotReloadLog[]): void {
  if (!isSame(getSize(old), getSize(game.data)))
    logs.push({ kind: 'error', message: 'The game has to start again to be seen in its new size.' });
  for (const scene of game.getSceneStack()._stack) updateScene(scene, old, game.data, logs);
  game.preloadScenes();
}

async function reloadResources(game: RuntimeGame, isAll: boolean): Promise<void> {
  const { resources, data } = game;
  const before = new Map(resources.getLoadedNames().map((name) => [name, resources.find(name)]));
  resources.setResources(data.resources?.resources ?? []);
  for (const [name, resource] of before)
    if (isAll || !isSame(resource, resources.find(name))) await resources.reload(name);
  for (const scene of game.getSceneStack()._stack) {
    const current = game.findScene(scene.getName()) ?? scene.data;
    await resources.loadScene(data, current);
    // Some objects are loaded later than their scene. Which ones were is known by their data, which the reload has replaced.
    const living = new Set(scene.getAllInstances().flatMap(({ name, data }) => [name, data.persistentUuid]));
    for (const object of current.objects ?? [])
      if (living.has(object.name) || living.has(object.persistentUuid)) await resources.loadObject(object);
  }
}

function updateExtensionVariables(game: RuntimeGame, old: GameData, data: GameData): void {
  for (const { name, globalVariables, sceneVariables } of data.eventsFunctionsExtensions ?? []) {
    const before = old.eventsFunctionsExtensions?.find((extension) => extension.name === name);
    game.getExtensionVariables(name).updateFrom(before?.globalVariables, globalVariables);
    for (const scene of game.getSceneStack()._stack)
      scene.getExtensionVariables(name).updateFrom(before?.sceneVariables, sceneVariables);
  }
}

function updateScene(scene: RuntimeScene, oldGame: GameData, game: GameData, logs: HotReloadLog[]): void {
  const old = scene.data;
  const data = game.layouts?.find(({ name }) => name === scene.getName());
  if (!data) {
    logs.push({ kind: 'fatal', message: `The scene "${scene.getName()}" no longer exists.` });
    return;
  }
  scene.data = data;
  scene._variables.updateFrom(old.variables, data.variables);
  if (old.r !== data.r || old.v !== data.v || old.b !== data.b) scene.resetBackgroundColor();
  const followLayer = followRenamedLayers(scene, old.layers ?? [], data.layers ?? []);
  scene.updateLayers(data.layers ?? []);
  const [oldObjects, objects] = [getObjects(oldGame, old), getObjects(game, data)];
  const rename = followRenames(scene, oldObjects, objects);
  const oldLayout = findStartLayout(scene, oldGame);
  const layout = findStartLayout(scene, game);
  const instances = getInstances(data, layout ?? oldLayout);
  // Events create objects from any external layout.
  const placed = [...getInstances(...(game.externalLayouts ?? [])), ...instances];
  const retyped = updateObjects(scene, oldObjects.map(rename), objects, placed);
  const oldInstances = getInstances(old, oldLayout ?? layout)
    .map(rename)
    .map(followLayer);
  // One that was renamed or deleted stays as it was, also when it comes back.
  updateInstances(scene, oldInstances, instances, retyped);
  scene.followReload();
  scene.startEvents();
  scene.showAgain();
}

/**
 * Layers have no ids: one with a new name, in the place of one that is gone, was renamed. It keeps its camera and what is on
 * it. Returns the function that gives old instances the new names.
 */
function followRenamedLayers(scene: RuntimeScene, old: readonly LayerData[], current: readonly LayerData[]) {
  const names = new Map<string, string>();
  const has = (layers: readonly LayerData[], name: string) => layers.some((layer) => layer.name === name);
  if (old.length === current.length)
    for (const [index, { name }] of current.entries()) {
      const formerName = old[index]!.name;
      if (has(old, name) || has(current, formerName)) continue;
      names.set(formerName, name);
      scene.renameLayer(formerName, name);
    }
  return (instance: InstanceData): InstanceData => {
    const name = names.get(instance.layer ?? '');
    return name === undefined ? instance : { ...instance, layer: name };
  };
}

/** Those of the scene take the place of global ones with the same name. */
const getObjects = (game: GameData, { objects = [] }: SceneData): ObjectData[] => [
  ...(game.objects ?? []).filter(({ name }) => !objects.some((own) => own.name === name)),
  ...objects,
];

/** Data from before there were ids has none: there, an object is known by its name. */
const isAnother = ({ persistentUuid: id }: ObjectData, { persistentUuid: otherId }: ObjectData): boolean =>
  !!id && !!otherId && id !== otherId;

/**
 * Objects that were renamed keep their instances, also where one has the name that another had. Returns the function that
 * gives old data the new names.
 */
function followRenames(scene: RuntimeScene, old: readonly ObjectData[], current: readonly ObjectData[]) {
  /** By their former names. */
  const renamed = new Map<string, ObjectData>();
  const isStillNamed = (name: string, object: ObjectData, objects: readonly ObjectData[]) =>
    objects.some((each) => each.name === name && !isAnother(each, object));
  for (const object of current) {
    const { name, persistentUuid } = object;
    if (!persistentUuid || isStillNamed(name, object, old)) continue;
    const former = old.find((each) => each.persistentUuid === persistentUuid);
    if (former && !renamed.has(former.name) && !isStillNamed(former.name, former, current))
      renamed.set(former.name, object);
  }
  const taken = new Set(Array.from(renamed.values(), ({ name }) => name));
  // Those that are gone make room for their successors, under names that no object can have.
  for (const object of old)
    if (taken.has(object.name) && !renamed.has(object.name))
      renamed.set(object.name, { ...object, name: `${object.name} (deleted)` });
  scene.renameObjects(renamed);
  return <Item extends { name: string }>(item: Item): Item => {
    const name = renamed.get(item.name)?.name;
    return name === undefined ? item : { ...item, name };
  };
}

/** Returns the names of those that are of another type now: their instances are gone. */
function updateObjects(
  scene: RuntimeScene,
  old: readonly ObjectData[],
  objects: readonly ObjectData[],
  placed: readonly InstanceData[],
): ReadonlySet<string> {
  const retyped = new Set<string>();
  const placedById = new Map(placed.map((instance) => [instance.persistentUuid, instance]));
  for (const object of objects) {
    const before = old.find(({ name }) => name === object.name);
    if (before && isSame(before, object)) continue;
    scene.registerObject(object);
    const instances = scene.getObjects(object.name);
    if (before && before.type !== object.type) {
      retyped.add(object.name);
      for (const instance of instances) instance.deleteFromScene();
    } else
      for (const instance of instances) {
        const current = instance.persistentUuid && placedById.get(instance.persistentUuid);
        if (current) instance.updateVariables(object, current);
        instance.updateFrom(object);
      }
  }
  for (const { name } of old) {
    if (objects.some((object) => object.name === name)) continue;
    for (const instance of scene.getObjects(name)) instance.deleteFromScene();
    scene.unregisterObject(name);
  }
  return retyped;
}

/** The external layout from which a preview was started. */
const findStartLayout = ({ externalLayoutName }: RuntimeScene, { externalLayouts }: GameData) =>
  externalLayouts?.find(({ name }) => name === externalLayoutName);

const getInstances = (...containers: ({ instances?: InstanceData[] } | undefined)[]): InstanceData[] =>
  containers.flatMap((container) => container?.instances ?? []);

function updateInstances(
  scene: RuntimeScene,
  old: readonly InstanceData[],
  current: readonly InstanceData[],
  retyped: ReadonlySet<string>,
): void {
  const living = new Map(scene.getAllInstances().map((object) => [object.persistentUuid, object]));
  const before = new Map(old.map((instance) => [instance.persistentUuid, instance]));
  const added: InstanceData[] = [];
  for (const instance of current) {
    const former = before.get(instance.persistentUuid);
    // One that belongs to another object or type now is made anew.
    if (former?.name !== instance.name || retyped.has(instance.name)) {
      added.push(instance);
      continue;
    }
    before.delete(instance.persistentUuid);
    const object = living.get(instance.persistentUuid ?? '');
    if (!object || isSame(former, instance)) continue;
    moveChangedInstance(object, former, instance);
    object.getRuntimeLayer().noteZOrder(instance.zOrder ?? 0);
    object.updateInitialValues(object.data, instance);
  }
  for (const uuid of before.keys()) if (uuid) living.get(uuid)?.deleteFromScene();
  scene.createInstances(added);
}
