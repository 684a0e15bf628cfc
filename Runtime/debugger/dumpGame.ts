import type { RuntimeGame, RuntimeObject, RuntimeScene, Variable, VariablesContainer } from '../engine';
import type { DebuggerMessage } from './messages';

/*
 * The state of a game as plain data. Its keys are those of the fields, so that edits can be applied: the debugger
 * addresses a field or a method by its path from the game.
 */

const deepest = 10;
const tooDeep = '[Max depth reached]';

type Plain = Record<string, unknown>;

/** Values that can be shown as they are. */
const dumpFields = (object: object): Plain =>
  Object.fromEntries(
    Object.entries(object).filter(([, value]) => typeof value !== 'object' && typeof value !== 'function'),
  );

/** What the lists of the game held when they were last dumped. */
const dumpedLists = new WeakMap<readonly unknown[], readonly unknown[]>();

function dumpList<Item>(
  list: readonly Item[],
  dump: (item: Item) => unknown,
  start = 0,
  end = list.length,
): unknown[] {
  dumpedLists.set(list, list.slice());
  return list.slice(start, end).map(dump);
}

function getItem(owner: unknown, key: string): unknown {
  if (!Array.isArray(owner)) return (owner as Plain | null | undefined)?.[key];
  const item = (dumpedLists.get(owner) ?? owner)[Number(key)];
  return owner.includes(item) ? item : undefined;
}
/**
 * Resolves a path of the last dump. The lists of a game that plays on change meanwhile: an index still means the item that
 * was dumped there, and nothing if that is gone.
 */
export const findDumped = (game: RuntimeGame, path: readonly string[]): unknown => path.reduce(getItem, game);

const mapItems = <Item>(items: Record<string, Item>, dump: (item: Item) => unknown): { items: Plain } => ({
  items: Object.fromEntries(Object.entries(items).map(([name, item]) => [name, dump(item)])),
});

function dumpVariable(variable: Variable, depth = 0): Plain {
  const { _type, _str, _value, _bool, _children, _childrenArray } = variable;
  const isTooDeep = depth >= deepest;
  return {
    _type,
    _str,
    _value,
    _bool,
    _children: isTooDeep ? tooDeep : mapItems(_children, (child) => dumpVariable(child, depth + 1)).items,
    _childrenArray: isTooDeep ? tooDeep : dumpList(_childrenArray, (child) => dumpVariable(child, depth + 1)),
  };
}
const dumpVariables = ({ _variables }: VariablesContainer): Plain => ({
  _variables: mapItems(_variables.items, dumpVariable),
});

const dumpObject = (object: RuntimeObject): Plain => ({
  ...dumpFields(object),
  _variables: dumpVariables(object._variables),
  _timers: mapItems(object._timers?.items ?? {}, dumpFields),
  behaviors: object.behaviors.map(dumpFields),
});

/** Deleted instances leave a gap: edits address an instance by its index. */
const dumpObjects = (objects: RuntimeObject[], start?: number, end?: number) =>
  dumpList(objects, (object) => (object.wasDeleted() ? null : dumpObject(object)), start, end);

/** The editor parses each message in one task, which must stay short. */
const instancesPerMessage = 250;
const hasManyInstances = (scene: RuntimeScene) => scene.getAllInstances().length > instancesPerMessage;

const dumpScene = (scene: RuntimeScene): Plain => ({
  ...dumpFields(scene),
  _variables: dumpVariables(scene._variables),
  _instances: mapItems(scene._instances.items, (objects) =>
    hasManyInstances(scene) ? [] : dumpObjects(objects),
  ),
  _objects: mapItems(scene._objects.items, ({ name, type }) => ({ name, type })),
  _layers: mapItems(scene._layers.items, (layer) => ({
    ...dumpFields(layer),
    _zoomFactor: layer.getCameraZoom(),
  })),
  _timeManager: {
    ...dumpFields(scene._timeManager),
    _timers: mapItems(scene._timeManager._timers.items, dumpFields),
  },
  _asyncTasksManager: { tasksWithCallback: dumpList(scene._asyncTasksManager.tasksWithCallback, dumpFields) },
});

const dumpGame = (game: RuntimeGame): Plain => ({
  ...dumpFields(game),
  _variables: dumpVariables(game._variables),
  _sceneStack: { _stack: dumpList(game._sceneStack._stack, dumpScene) },
});

/** Yields the "dump". The instances of a crowded scene come before it, in "dump.instances" messages. */
export function* getDumpMessages(game: RuntimeGame): Generator<DebuggerMessage> {
  for (const [sceneIndex, scene] of game._sceneStack._stack.entries()) {
    if (!hasManyInstances(scene)) continue;
    for (const [objectName, objects] of Object.entries(scene._instances.items))
      for (let start = 0; start < objects.length; start += instancesPerMessage) {
        const instances = dumpObjects(objects, start, start + instancesPerMessage);
        yield { command: 'dump.instances', payload: { sceneIndex, objectName, instances } };
      }
  }
  yield { command: 'dump', payload: dumpGame(game) };
}
