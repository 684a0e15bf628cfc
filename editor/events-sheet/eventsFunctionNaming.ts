/** Names and example texts for new events functions. */
import type { EventsFunction, Project, ValueTypeMetadata } from '@core/library';
import { isExtensionNameTaken } from '@editor/project/extensions';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { type MessageDescriptor, msg } from '@foundation/i18n';

/** The value of the select option that creates an extension. It is never a valid name. */
export const createNewExtensionChoice = '<create a new extension>';

/** The game itself calls the functions of some names. */
const isFunctionNameTaken = (project: Project, extensionName: string, name: string) =>
  vn.MetadataDeclarationHelper.isExtensionLifecycleEventsFunction(name) ||
  (project.hasEventsFunctionsExtensionNamed(extensionName) &&
    project.getEventsFunctionsExtension(extensionName).getEventsFunctions().hasEventsFunctionNamed(name));

export const getUniqueExtensionName = (project: Project, name: string): string =>
  generateUniqueName(vn.Project.getSafeName(name), (each) => isExtensionNameTaken(each, project));

export const getUniqueFunctionName = (project: Project, extensionName: string, name: string): string =>
  generateUniqueName(vn.Project.getSafeName(name), (each) =>
    isFunctionNameTaken(project, extensionName, each),
  );

export const canCreateEventsFunction = (
  project: Project,
  extensionName: string,
  eventsFunction: EventsFunction,
): boolean =>
  [extensionName, eventsFunction.getName()].every((name) => name !== '' && vn.Project.isNameSafe(name)) &&
  !isFunctionNameTaken(project, extensionName, eventsFunction.getName());

export const hasTooManyParameters = (eventsFunction: EventsFunction): boolean =>
  eventsFunction.getParameters().getParametersCount() > 7;

export function getFunctionFullNameExample(
  functionType: number,
  expressionType: ValueTypeMetadata,
): MessageDescriptor {
  if (functionType === vn.EventsFunction.Condition) return msg('Example: Is flashing');
  if (functionType !== vn.EventsFunction.Expression) return msg('Example: Flash the object');
  return expressionType.isNumber() ? msg('Example: Remaining life') : msg('Example: Equipped shield name');
}

export function getFunctionDescriptionExample(
  functionType: number,
  expressionType: ValueTypeMetadata,
): MessageDescriptor {
  if (functionType === vn.EventsFunction.Condition) return msg('Example: Check if the object is flashing.');
  if (functionType !== vn.EventsFunction.Expression)
    return msg('Example: Make the object flash for 5 seconds.');
  return expressionType.isNumber()
    ? msg('Example: Return the number of remaining lives for the player.')
    : msg('Example: Return the name of the shield equipped by the player.');
}
