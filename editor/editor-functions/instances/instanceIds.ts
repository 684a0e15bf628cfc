/** Agents know an instance by the start of its persistent UUID. A shorter id may select several. */
import type { InitialInstance } from '@core/library';
import { findObjectInScope } from '../objects/findObjects';
import type { InstancesScope } from '../scopes/instancesScope';

/**
 * Covers the first eight digits of a UUID, its first dash and one more digit.
 */
export const instanceIdLength = 10;

export const shortenUuid = (uuid: string): string => uuid.slice(0, instanceIdLength);

export const getInstanceId = (instance: InitialInstance): string => shortenUuid(instance.getPersistentUuid());

/** The instances keep their order. */
export function selectInstances(instances: readonly InitialInstance[], ids: readonly string[]) {
  // `wanted` stays complete for the lookups, while `missing` loses each id that is found.
  const wanted = new Set(ids);
  const missing = new Set(ids);
  // Cutting each UUID once per distinct length allows a lookup in the set instead of a comparison
  // with every id: ids of 10 and 36 characters need two lookups per instance, however many there
  // are.
  const lengths = [...new Set(ids.map((id) => id.length))];
  const selected = instances.filter(({ persistentUuid }) => {
    // One instance may match several ids, such as its short and its full one. All of them count as
    // found, but the instance is selected once.
    const matches = lengths.map((length) => persistentUuid.slice(0, length)).filter((id) => wanted.has(id));
    for (const id of matches) missing.delete(id);
    return matches.length > 0;
  });
  return { selected, missingIds: [...missing] };
}

export const getObjectNames = (instances: readonly InitialInstance[]): string[] => [
  ...new Set(instances.map((instance) => instance.getObjectName())),
];

/**
 * Dropping empty parts matters for ids: an empty one is the start of every UUID and would select
 * all instances. "a, ,b," gives "a" and "b".
 */
export const splitOnCommas = (list = ''): string[] =>
  list
    .split(',')
    .map((item) => item.trim())
    .filter(Boolean);

/** What a place lacks to hold these instances, sorted. */
export const findMissingNames = (place: InstancesScope, instances: readonly InitialInstance[]) => ({
  objects: getObjectNames(instances)
    .filter((name) => !findObjectInScope(place, name))
    .sort(),
  layers: [...new Set(instances.map((instance) => instance.getLayer()))]
    .filter((name) => !place.layersContainer.hasLayerNamed(name))
    .sort(),
});
