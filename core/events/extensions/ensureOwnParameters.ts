import type { ParameterMetadataContainer } from '../../metadata/ParameterMetadataContainer';
import { EventsBasedBehavior } from './EventsBasedBehavior';
import type { EventsBasedObject } from './EventsBasedObject';
import { EventsFunction } from './EventsFunction';
import type { EventsFunctionsExtension } from './EventsFunctionsExtension';

/**
 * Makes every function of a behavior or object start with the parameters that refer to their owner. Existing ones keep
 * their names: events use it. Functions that were free until now can start with others, which stay after the new ones.
 */
export function ensureOwnParameters(
  extension: EventsFunctionsExtension,
  entity: EventsBasedBehavior | EventsBasedObject,
): void {
  const entityType = `${extension.name}::${entity.name}`;
  for (const { functionType, parameters } of entity.eventsFunctions.functions) {
    // These have the parameters of their getter.
    if (functionType === EventsFunction.ActionWithOperator) continue;
    if (entity instanceof EventsBasedBehavior) {
      ensureParameter(parameters, 0, 'Object', 'object', entity.objectType);
      ensureParameter(parameters, 1, 'Behavior', 'behavior', entityType);
    } else ensureParameter(parameters, 0, 'Object', 'object', entityType);
  }
}

function ensureParameter(
  container: ParameterMetadataContainer,
  index: number,
  name: string,
  type: 'object' | 'behavior',
  extraInfo: string,
): void {
  const present = container.parameters[index];
  const isThere =
    type === 'object'
      ? present?.getType() === 'object' || (present?.name === name && present.valueType.isObject())
      : present?.valueType.isBehavior() && (present.name === name || present.getExtraInfo() === extraInfo);
  const parameter = isThere
    ? container.getParameterAt(index)
    : container.insertNewParameter(name, index).setDescription(name);
  parameter.setType(type).setExtraInfo(extraInfo);
}
