import type { BehaviorData, InstanceData, ObjectData, VariableData } from '@core/tables/savedFormat';

/** The initial variables of an object, with the values that the instance has in place of them. */
export function getInitialVariables(
  { variables = [] }: ObjectData,
  instance?: InstanceData,
): readonly VariableData[] {
  const own = instance?.initialVariables;
  if (!own) return variables;
  return [...new Map([...variables, ...own].map((variable) => [variable.name, variable])).values()];
}

/** A behavior of an object, with the properties that the instance has in place of its own. */
export function withOwnProperties(behavior: BehaviorData, instance?: InstanceData): BehaviorData {
  const own = instance?.behaviorOverridings?.find(({ name }) => name === behavior.name);
  return own ? { ...behavior, content: { ...behavior.content, ...own.content } } : behavior;
}
