import type { Behavior } from '../model/behaviors/Behavior';
import type { BehaviorContent } from '../model/behaviors/BehaviorContent';
import type { InitialInstance } from '../model/instances/InitialInstance';
import type { Renaming } from './renameInEvents';

/**
 * Renames something that behaviors have chosen by its name, in a property of a type that is for such things. Instance
 * overrides are updated too.
 */
export function renameInBehaviors(
  behaviors: readonly BehaviorContent[],
  instances: readonly InitialInstance[],
  propertyType: string,
  renaming: Renaming,
): void {
  for (const behavior of behaviors) renameInBehavior(behavior, propertyType, renaming, () => true);
  for (const overriding of instances.flatMap<Behavior>(({ overridings }) => overridings))
    renameInBehavior(overriding, propertyType, renaming, (name) => overriding.hasPropertyValue(name));
}

function renameInBehavior(
  behavior: BehaviorContent,
  propertyType: string,
  { oldName, newName }: Renaming,
  isSet: (property: string) => boolean,
): void {
  for (const { name, type, value } of behavior.getProperties().items.values())
    if (type.toLowerCase() === propertyType && value === oldName && isSet(name))
      behavior.updateProperty(name, newName);
}
