/*
 * Reads and writes the values an instance has in place of those of its object's behavior. Reading
 * prefers the instance's overriding and falls back to the behavior; writing uses that same reading
 * to find out whether the new value is worth keeping.
 */
import type { Behavior, InitialInstance, Project } from '@core/library';

/** An instance with the behavior of its object. */
export interface InstanceBehavior {
  instance: InitialInstance;
  behavior: Behavior;
}

export function getInstanceBehaviorPropertyValue(
  { instance, behavior }: InstanceBehavior,
  name: string,
): string {
  const overriding = instance.overridings.find((each) => each.getName() === behavior.getName());
  const properties = (overriding?.hasPropertyValue(name) ? overriding : behavior).getProperties();
  return properties.has(name) ? properties.get(name).getValue() : '';
}

/** Only what differs from the object is stored. */
export function setInstanceBehaviorPropertyValue(
  project: Project,
  pair: InstanceBehavior,
  name: string,
  value: string,
): void {
  const { instance, behavior } = pair;
  const behaviorName = behavior.getName();
  const overriding = instance.hasBehaviorOverridingNamed(behaviorName)
    ? instance.getBehaviorOverriding(behaviorName)
    : instance.addNewBehaviorOverriding(project, behavior.getTypeName(), behaviorName);
  overriding.updateProperty(name, value);
  // Compared once stored: booleans are written as "1" and read as "true".
  const inherited = behavior.getProperties();
  // With 100 on the object, storing 100 here removes the entry again, and the instance follows the
  // object when that later becomes 200.
  if (inherited.has(name) && inherited.get(name).getValue() === getInstanceBehaviorPropertyValue(pair, name))
    overriding.removeProperty(name);
  // Once its last value is removed, the overriding itself goes too, so no empty one is left on the
  // instance.
  if (!instance.hasAnyOverriddenPropertyForBehavior(behavior))
    instance.removeBehaviorOverriding(behaviorName);
}
