import type { RuntimeObject, RuntimeScene, VariablesContainer } from '../engine';
import type { StateInspector, StateInspectors } from './messages';

type State = Record<string, unknown>;

function ask(subject: object, inspectors: readonly StateInspector[] = []): State {
  const state: State = {};
  for (const { name, functionName } of inspectors) {
    const method = (subject as Record<string, unknown>)[functionName];
    if (typeof method !== 'function') continue;
    try {
      state[name] = method.call(subject);
    } catch (error) {
      // Extensions may declare anything: one that throws must not cost the test its result.
      state[name] = `[${error}]`;
    }
  }
  return state;
}

const readVariables = ({ _variables }: VariablesContainer): State =>
  Object.fromEntries(_variables.names().map((name) => [name, _variables.get(name)?.toObject()]));

/** Where an object is, and all that its instructions can tell about it and its behaviors. */
export function readObjectState(object: RuntimeObject, { objects, behaviors }: StateInspectors): State {
  const { name, x, y, angle, layer, zOrder, hidden } = object;
  return {
    ...ask(object, objects?.[object.type]),
    name,
    x,
    y,
    angle,
    width: object.getWidth(),
    height: object.getHeight(),
    layer,
    zOrder,
    hidden,
    variables: readVariables(object.getVariables()),
    behaviors: Object.fromEntries(
      // From the object's data: capabilities have no behavior at runtime, the object answers for them.
      (object.data.behaviors ?? []).map(({ name, type }) => [
        name,
        ask(object.getBehavior(name), behaviors?.[type]),
      ]),
    ),
  };
}

/** Enough to understand what went wrong; a scene can hold thousands. */
const mostObjects = 50;
const mostInstancesOfObject = 5;

export function readSceneState(scene: RuntimeScene, inspectors: StateInspectors): State {
  const instances = scene.getAllInstances();
  const counts = new Map<string, number>();
  const shown = instances.filter(({ name }) => {
    const count = (counts.get(name) ?? 0) + 1;
    counts.set(name, count);
    return count <= mostInstancesOfObject;
  });
  return {
    sceneName: scene.getName(),
    variables: readVariables(scene.getVariables()),
    globalVariables: readVariables(scene.getGame().getVariables()),
    objectCounts: Object.fromEntries(counts),
    objects: shown.slice(0, mostObjects).map((object) => readObjectState(object, inspectors)),
  };
}
