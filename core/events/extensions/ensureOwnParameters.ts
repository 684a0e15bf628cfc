import type { ParameterMetadataContainer } from '../../metadata/ParameterMetadataContainer';
import { EventsBasedBehavior } from './EventsBasedBehavior';
import type { EventsBasedObject } from './EventsBasedObject';
import { EventsFunction } from './EventsFunction';
import type { EventsFunctionsExtension } from './EventsFunctionsExtension';

/**
 * Makes every function of a behavior or object begin with the parameters that stand for these. What is there keeps
 * its name: events use it.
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
  const present = container.parameters[index]?.valueType;
  const isThere = type === 'object' ? present?.isObject() : present?.isBehavior();
  const parameter = isThere
    ? container.getParameterAt(index)
    : container.insertNewParameter(name, index).setType(type).setDescription(name);
  parameter.setExtraInfo(extraInfo);
}
