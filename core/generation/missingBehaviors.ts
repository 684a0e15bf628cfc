import { visitNames } from '../analysis/events/visitNames';
import { JsCodeEvent } from '../events/kinds/JsCodeEvent';
import { walkExtension } from '../events/walkEvents';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import type { ParameterMetadataContainer } from '../metadata/ParameterMetadataContainer';
import { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import type { CodePlace } from './CodePlace';
import { typeOf } from './Triggers';

/**
 * Whether a function made of events would use a behavior that the object passed with it doesn't have. That would end the
 * game, so the call is left out.
 */
export function isBehaviorMissing(
  type: string,
  { parameters }: ParameterMetadataContainer,
  values: readonly string[],
  ownParametersCount: number,
  place: CodePlace,
): boolean {
  const { objects } = place.scope.containers;
  let owner: ParameterMetadata | undefined;
  let objectName = '';
  return parameters.some((parameter, index) => {
    const { valueType } = parameter;
    const value = values[index] ?? '';
    if (valueType.isObject()) [owner, objectName] = [parameter, value];
    if (index < ownParametersCount || !valueType.isBehavior()) return false;
    // A group may well be empty.
    if (!owner || objects.findObjects(objectName).length === 0) return false;
    const wantedType = valueType.extraInfo;
    const givenType = objects.getTypeOfBehaviorInObjectOrGroup(objectName, value, true);
    if (givenType !== '' && (wantedType === '' || givenType === wantedType)) return false;
    if (!isBehaviorUsed(type, parameter.name, owner.name, place)) return false;
    place.code.script.report(
      new ProjectDiagnostic(ProjectDiagnostic.MissingBehavior, value, wantedType, objectName),
    );
    return true;
  });
}

/** Whether the events of a function use a behavior that it is given. */
function isBehaviorUsed(type: string, name: string, objectName: string, { scope }: CodePlace): boolean {
  const { project } = scope.place;
  const extension = project.extensions.find((each) => type.startsWith(`${each.name}::`));
  let isUsed = false;
  if (extension)
    walkExtension(project, extension, {
      sheet: (_events, { place }) => typeOf(place) === type,
      event(event) {
        isUsed ||= !event.disabled && event instanceof JsCodeEvent && event.inlineCode.includes(name);
        return !event.disabled && !isUsed;
      },
      ...visitNames((use) => {
        isUsed ||= use.kind === 'behavior' && use.name === name && use.objectName === objectName;
      }),
    });
  return isUsed;
}
