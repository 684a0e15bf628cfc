import type { RuntimeObject } from '../objects/RuntimeObject';

/*
 * The picked instances, as events work with them. Generated code knows the objects of a scene and has an array for
 * each; what a function is given is in maps.
 */

/** The picked instances by the name of their object. Conditions remove those that don't match. */
export type ObjectLists = ReadonlyMap<string, RuntimeObject[]>;
/** Arrays and maps of them have this in common. */
interface Lists {
  values(): Iterable<RuntimeObject[]>;
}

export function allIn(lists: Lists): RuntimeObject[] {
  const [first, second] = lists.values();
  return second ? [...lists.values()].flat() : (first ?? []);
}

/** By a list that has the instances of several others: these follow when it changes. */
const joinedLists = new WeakMap<RuntimeObject[], readonly RuntimeObject[][]>();
let areAnyJoined = false;

/** The lists of a group. A function can be given the same object for several members of one. */
export function group(entries: readonly (readonly [name: string, list: RuntimeObject[]])[]): ObjectLists {
  const lists = new Map<string, RuntimeObject[]>();
  for (const [name, list] of entries) {
    const known = lists.get(name);
    const all = known ? [...new Set([...known, ...list])] : list;
    lists.set(name, all);
    if (!known) continue;
    joinedLists.set(all, [known, list]);
    areAnyJoined = true;
  }
  return lists;
}

export function keepIn(list: RuntimeObject[], isKept: (object: RuntimeObject) => boolean): void {
  let kept = 0;
  for (const object of list) if (isKept(object)) list[kept++] = object;
  list.length = kept;
  const joined = areAnyJoined && joinedLists.get(list);
  if (!joined) return;
  const rest = new Set(list);
  for (const each of joined) keepIn(each, (object) => rest.has(object));
}
const withJoined = (list: RuntimeObject[]): RuntimeObject[][] => [
  list,
  ...((areAnyJoined && joinedLists.get(list)) || []).flatMap(withJoined),
];
/** Adds new instances once to each list, also if it is given or joined several times. */
export function addTo(lists: readonly RuntimeObject[][], objects: readonly RuntimeObject[]): void {
  for (const list of new Set(lists.flatMap(withJoined))) for (const object of objects) list.push(object);
}
/** Removes the instances that don't match from the lists. Returns whether any are left. */
export function keep(lists: Lists, isKept: (object: RuntimeObject) => boolean): boolean {
  let areAnyLeft = false;
  for (const list of lists.values()) {
    keepIn(list, isKept);
    if (list.length > 0) areAnyLeft = true;
  }
  return areAnyLeft;
}
/** The same for a function that reads the lists: they don't change before its last call. */
export function keepAtOnce(lists: Lists, isKept: (object: RuntimeObject) => boolean): boolean {
  const kept = new Set(allIn(lists).filter(isKept));
  return keep(lists, (object) => kept.has(object));
}

const changeEach = (
  lists: ObjectLists,
  change: (list: RuntimeObject[], name: string) => RuntimeObject[],
): ObjectLists => {
  const changed = new Map<string, RuntimeObject[]>();
  for (const [name, list] of lists) changed.set(name, change(list, name));
  return changed;
};
export const copy = (lists: ObjectLists): ObjectLists => changeEach(lists, (list) => list.slice());
/** For new instances of the same objects. */
export const empty = (lists: ObjectLists): ObjectLists => changeEach(lists, () => []);
/** By its name: events may have picked an instance that isn't in these lists. */
export const only = (lists: ObjectLists, one: RuntimeObject): ObjectLists =>
  changeEach(lists, (_, name) => (name === one.name ? [one] : []));

/** After a wait, an event continues with the instances that are still alive. */
export function living<Picked extends RuntimeObject[] | ObjectLists>(picked: Picked): Picked {
  const keepLiving = (list: RuntimeObject[]) => list.filter((object) => !object.wasDeleted());
  return (Array.isArray(picked) ? keepLiving(picked) : changeEach(picked, keepLiving)) as Picked;
}

let deletionsCount = 0;
/** Numbers a deletion, from 1. */
export const addDeletion = (): number => ++deletionsCount;
export const countDeletions = (): number => deletionsCount;

/*
 * An event, and the events inside of it, see what it has deleted as it was, until they wait for something: a coin can
 * appear where the enemy died. For all other events, a deleted instance is gone. A function sees what it is given.
 */

/** Whether an instance was deleted since a former count of deletions. */
export const isGone = (object: RuntimeObject, since: number): boolean => object.deletionNumber > since;

/** Runs before each event inside of another one, so it returns an array itself unless something in it is gone. */
export function withoutGone<Picked extends RuntimeObject[] | ObjectLists>(
  picked: Picked,
  since: number,
): Picked {
  if (since === deletionsCount) return picked;
  if (!Array.isArray(picked)) return changeEach(picked, (list) => withoutGone(list, since)) as Picked;
  for (const object of picked as RuntimeObject[])
    if (isGone(object, since)) return picked.filter((other) => !isGone(other, since)) as Picked;
  return picked;
}

/**
 * Calls an action for one instance after the other. What a call deletes is missing from the lists that the next ones are
 * given, so that two players don't collect the same coin. Later actions of the event still find it there.
 */
export function actInTurn(
  objects: readonly RuntimeObject[],
  given: readonly RuntimeObject[][],
  act: (object: RuntimeObject) => void,
): void {
  const start = deletionsCount;
  let known = start;
  const before = given.map((list) => list.slice());
  // The action may create more instances, which don't act.
  for (const object of objects.slice()) {
    if (isGone(object, start)) continue;
    if (known < deletionsCount) for (const list of given) keepIn(list, (other) => !isGone(other, start));
    known = deletionsCount;
    act(object);
  }
  if (known === start) return;
  for (const [index, list] of given.entries()) {
    const all = new Set([...before[index]!, ...list]);
    list.length = 0;
    for (const object of all) list.push(object);
  }
}

/** Sorts by the function's result, and applies the limit. */
export function sort(
  objects: readonly RuntimeObject[],
  getValue: (object: RuntimeObject) => number,
  isDescending: boolean,
  most = objects.length,
): RuntimeObject[] {
  const sign = isDescending ? -1 : 1;
  return objects
    .map((object) => ({ object, value: getValue(object) }))
    .sort((one, other) => sign * (one.value - other.value))
    .slice(0, Math.max(0, most))
    .map(({ object }) => object);
}

type Picks = Record<string, RuntimeObject[] | ObjectLists>;

/**
 * The union of what the conditions of an "or" have picked. False ones contribute nothing. An object that only these
 * mention has no instance picked.
 */
export function unite(...picks: (Picks | undefined)[]): Picks | null {
  const found = picks.filter((pick) => pick !== undefined);
  if (found.length === 0) return null;
  const united: Picks = Object.create(null);
  for (const pick of found)
    for (const [name, more] of Object.entries(pick)) {
      const known = united[name];
      united[name] = known ? join(known, more) : more;
    }
  return united;
}

function join(some: RuntimeObject[] | ObjectLists, more: typeof some): typeof some {
  if (Array.isArray(some)) return [...new Set([...some, ...(more as RuntimeObject[])])];
  const lists = new Map(some);
  for (const [name, list] of more as ObjectLists)
    lists.set(name, [...new Set([...(lists.get(name) ?? []), ...list])]);
  return lists;
}
