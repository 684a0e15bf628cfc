import type { RuntimeObject, RuntimeScene } from '@runtime/engine';

/** For a property that lists objects or groups, separated by commas. Returns the instances of each name. */
export function findNamedObjects(scene: RuntimeScene, names: string): RuntimeObject[][] {
  return names
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean)
    .map((name) => {
      const group = scene.data.objectsGroups?.find((candidate) => candidate.name === name);
      return (group?.objects ?? [name]).flatMap((member) =>
        scene._objects.has(member) ? scene.getLivingObjects(member) : [],
      );
    });
}
