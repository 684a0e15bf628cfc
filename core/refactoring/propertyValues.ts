import type { Behavior } from '../model/behaviors/Behavior';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { vnObject } from '../model/objects/vnObject';
import type { Renaming } from './renameInEvents';

/** Renames something that behaviors have chosen by its name, in a property of a type that is for such things. */
export function renameInBehaviors(
  objects: readonly vnObject[],
  instances: readonly InitialInstancesContainer[],
  propertyType: string,
  renaming: Renaming,
): void {
  for (const object of objects)
    for (const behavior of object.behaviors) renameInBehavior(behavior, propertyType, renaming, () => true);
  const names = new Set(objects.map(({ name }) => name));
  for (const instance of instances.flatMap((all) => all.instances))
    if (names.has(instance.objectName))
      // What the instance doesn't change for itself follows the object.
      for (const overriding of instance.overridings)
        renameInBehavior(overriding, propertyType, renaming, (name) => overriding.hasPropertyValue(name));
}

function renameInBehavior(
  behavior: Behavior,
  propertyType: string,
  { oldName, newName }: Renaming,
  isSet: (property: string) => boolean,
): void {
  for (const { name, type, value } of behavior.getProperties().items.values())
    if (type.toLowerCase() === propertyType && value === oldName && isSet(name))
      behavior.updateProperty(name, newName);
}
