import type { InstanceData } from '@core/tables/savedFormat';
import type { RuntimeObject } from '@runtime/engine';
import type { SavedFields } from '../../internal/savedFields';
import { followFields, followUpdate, isSame } from './followUpdate';
import { getInitialState, getPlacedState } from './initialStates';
import type { InitialState, SavedObject } from './SaveState';

/** How an instance was placed in the game that was saved, and how it is now. */
export interface Place {
  before: InstanceData;
  /** Undefined when the update has removed it. */
  now: InstanceData | undefined;
}

/** Compares the instances that a scene or a custom object starts with: those in a save, and those of the running game. */
export function comparePlaces(
  before: readonly InstanceData[],
  now: readonly InstanceData[],
): { places: ReadonlyMap<unknown, Place>; added: InstanceData[] } {
  const current = new Map(now.map((instance) => [instance.persistentUuid, instance]));
  const known = new Set(before.map(({ persistentUuid }) => persistentUuid));
  const added = now.filter(({ persistentUuid }) => persistentUuid && !known.has(persistentUuid));
  /** One that was deleted and placed anew, such as the hero, is the same for players. */
  function takeAdded({ name }: InstanceData): InstanceData | undefined {
    const index = added.findIndex((instance) => instance.name === name);
    return index < 0 ? undefined : added.splice(index, 1)[0];
  }
  const places = new Map(
    before.map((instance): [unknown, Place] => [
      instance.persistentUuid,
      { before: instance, now: current.get(instance.persistentUuid) ?? takeAdded(instance) },
    ]),
  );
  return { places, added };
}

const position = ['x', 'y', 'angle'] as const;
/** Otherwise, it stays where the player left it. */
export const isWhereItWas = ({ fields }: SavedObject, { before }: Place): boolean =>
  position.every((name) => fields[name] === (before[name] ?? 0));

/** What events have not changed of a saved object follows an update of the object and of its place. */
export function followObject(
  object: RuntimeObject,
  saved: SavedObject,
  initial: InitialState | undefined,
  place: Place | undefined,
): SavedFields {
  const { fields } = getInitialState(object);
  if (!initial || !place?.now || isSame(place.before, place.now))
    return { fields: followFields(saved.fields, initial?.fields, fields), state: saved.state };
  const { x, y, z, angle } = place.before;
  const before = getPlacedState(object, place.before);
  const now = getPlacedState(
    object,
    isWhereItWas(saved, place) ? place.now : { ...place.now, x, y, z, angle },
  );
  return {
    fields: followFields(saved.fields, followFields(before.fields, fields, initial.fields), now.fields),
    state: followUpdate(saved.state, before.state, now.state),
  };
}
