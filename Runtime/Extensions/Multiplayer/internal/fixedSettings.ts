import { isRecord } from '@core/tables/isRecord';
import type { GameData } from '@core/tables/savedFormat';
import type { Changeable, RuntimeBehavior, RuntimeObject } from '@runtime/engine';

type Values = Map<unknown, Set<unknown>>;

/** What instances in the editor have in place of the settings of a behavior, by the names of object and behavior. */
const ownValues = new WeakMap<GameData, Map<string, Values>>();
const keyOf = (object: string, behavior: string) => JSON.stringify([object, behavior]);

function listOwnValues(data: GameData): Map<string, Values> {
  const known = ownValues.get(data);
  if (known) return known;
  const listed = new Map<string, Values>();
  for (const { instances = [] } of [...(data.layouts ?? []), ...(data.externalLayouts ?? [])])
    for (const { name, behaviorOverridings = [] } of instances)
      for (const { name: behavior, content = {} } of behaviorOverridings) {
        const values: Values = listed.get(keyOf(name, behavior)) ?? new Map();
        listed.set(keyOf(name, behavior), values);
        for (const [setting, value] of Object.entries(content))
          values.set(setting, (values.get(setting) ?? new Set()).add(value));
      }
  ownValues.set(data, listed);
  return listed;
}

/**
 * Leaves out the settings of an object or a behavior that nothing changes while a game runs. Those are as the game
 * declares them: its maker has seen what they cost, and another player could freeze it with any other value.
 */
export function withoutFixed(
  object: RuntimeObject,
  holder: RuntimeObject | RuntimeBehavior,
  field: string,
  value: unknown,
): unknown {
  const changeable = (Reflect.get(holder.constructor, 'changeable') as Changeable | undefined)?.[field];
  if (!changeable || !isRecord(value) || !Array.isArray(value['items'])) return value;
  const declared = listOwnValues(object.getGame().data).get(keyOf(object.name, holder.name));
  const isTaken = (item: unknown) =>
    Array.isArray(item) &&
    // An endless number would spread from a body to all that it touches.
    !isRecord(item[1]) &&
    (changeable.includes(item[0]) || declared?.get(item[0])?.has(item[1]));
  return { ...value, items: value['items'].filter(isTaken) };
}
