import { type EventHashes, eventHashes } from '../registry';
import { Variable } from '../variables/Variable';
import type { RuntimeScene } from './RuntimeScene';

export type Waits = RuntimeScene['_asyncTasksManager']['tasksWithCallback'];

/**
 * The events may have changed since a save was made, or in a hot reload. Gives each "trigger once" the id that it has
 * now, and returns the waits with theirs, without those whose event is gone.
 *
 * @param saved the hashes of the events that the ids come from
 */
export function followEvents(scene: RuntimeScene, waits: Waits, saved: EventHashes | undefined): Waits {
  const current = eventHashes.get(scene.getName());
  if (!saved || !current) return waits;
  scene.onceTriggers.renumber(
    findEvents(listTriggers(saved), listTriggers(current), (id, moved) => id + moved),
  );
  const findContinuation = findEvents(listContinuations(saved), listContinuations(current), (id) => id);
  return waits.flatMap((wait) => {
    const continuationId = findContinuation(wait.continuationId);
    if (continuationId === undefined) return [];
    const [savedHash] = saved.continuations[wait.continuationId] ?? [];
    const [hash, ...names] = current.continuations[continuationId] ?? [];
    // The code numbers variables of the same name. An unchanged event takes them in the same order.
    const former = Object.entries(wait.locals);
    const inOrder = former.length === names.length ? former : [];
    const findVariable = (name: string, index: number) => {
      const [formerName = '', variable] = inOrder[index] ?? [];
      if (hash === savedHash && variable) return variable;
      // It was renamed, unless the event still uses its former name, or the event has got it since.
      return (
        wait.locals[name] ??
        (names.some((each) => each === formerName) ? undefined : variable) ??
        new Variable()
      );
    };
    const locals = Object.fromEntries(names.map((name, index) => [name, findVariable(name, index)]));
    return { ...wait, continuationId, locals };
  });
}

/** The ids that events have in the code of a scene, each with the hash of its event. */
type HashedIds<Id> = readonly (readonly [id: Id, hash: number])[];
const listTriggers = ({ onceTriggers }: EventHashes): HashedIds<number> =>
  onceTriggers.map((hash, index) => [index + 1, hash]);
const listContinuations = ({ continuations }: EventHashes): HashedIds<string> =>
  Object.entries(continuations).map(([id, [hash]]) => [id, hash]);

/**
 * Returns a function that finds the current id of an event by the saved one. An event that was itself changed has no
 * known hash: `guess` says which id it may have now, given how many places the event before it has moved.
 */
function findEvents<Id>(
  saved: HashedIds<Id>,
  current: HashedIds<Id>,
  guess: (savedId: Id, moved: number) => Id,
): (savedId: Id) => Id | undefined {
  const places = saved.map(() => -1);
  const free = new Set(current.keys());
  const take = (index: number, fits: (id: Id, hash: number) => boolean) => {
    places[index] = current.findIndex(([id, hash], place) => free.has(place) && fits(id, hash));
    free.delete(places[index]!);
  };
  // The lowest 16 bits of a hash are those of the sub-events, which may have changed.
  for (const unit of [1, 0x10000])
    for (const [index, [, hash]] of saved.entries())
      if (places[index] === -1)
        take(index, (_, other) => Math.floor(other / unit) === Math.floor(hash / unit));
  let moved = 0;
  for (const [index, [savedId]] of saved.entries()) {
    if (places[index] === -1) take(index, (id) => id === guess(savedId, moved));
    if (places[index] !== -1) moved = places[index]! - index;
  }
  const ids = new Map(saved.map(([id], index) => [id, current[places[index]!]?.[0]]));
  return (id) => (ids.has(id) ? ids.get(id) : id);
}
