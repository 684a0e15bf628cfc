/** Changes to a function's parameters that events have to follow. */
import type { ObjectsContainer, ParameterMetadata, ProjectScopedContainers } from '@core/library';
import { ExtensionScopeContainers } from '@editor/project/scope/ExtensionScopeContainers';
import { FunctionParameterIndexOffsets } from '../functionTypes';
import { editExtension, type FunctionScope, getEntity } from './ExtensionScope';

function refactorEvents(
  scope: FunctionScope,
  refactor: (containers: ProjectScopedContainers, objects: ObjectsContainer) => void,
): void {
  const containers = new ExtensionScopeContainers();
  try {
    const change = () => refactor(containers.makeAccessor(scope).get(), containers.parameterObjects);
    editExtension(scope, change, { refactors: true });
  } finally {
    containers.delete();
  }
}

/** The new name must be safe and unique. */
export function renameParameter(scope: FunctionScope, parameter: ParameterMetadata, newName: string): void {
  const { project, eventsFunction } = scope;
  refactorEvents(scope, (containers, objects) => {
    const oldName = parameter.getName();
    vn.WholeProjectRefactorer.renameParameter(project, containers, eventsFunction, objects, oldName, newName);
    parameter.setName(newName);
  });
}

/** Converts the instructions that use the parameter, which has its new type already. */
export function onParameterTypeChanged(scope: FunctionScope, name: string): void {
  refactorEvents(scope, (containers, objects) =>
    vn.WholeProjectRefactorer.changeParameterType(
      scope.project,
      containers,
      scope.eventsFunction,
      objects,
      name,
    ),
  );
}

/** Also reorders the placeholders of the sentence and the values in every call. Indexes are the function's own. */
export function moveParameter(scope: FunctionScope, from: number, to: number): void {
  const { project, eventsFunctionsExtension: extension, eventsFunction } = scope;
  const { eventsBasedBehavior: behavior, eventsBasedObject: object } = scope;
  const refactorer = vn.WholeProjectRefactorer;
  const offset = getEntity(scope) ? 0 : FunctionParameterIndexOffsets.FreeFunction;
  const move = [eventsFunction.getName(), from + offset, to + offset] as const;
  const change = () => {
    if (behavior) refactorer.moveBehaviorEventsFunctionParameter(project, extension, behavior, ...move);
    else if (object) refactorer.moveObjectEventsFunctionParameter(project, extension, object, ...move);
    else refactorer.moveEventsFunctionParameter(project, extension, ...move);
    eventsFunction.getParameters().moveParameter(from, to);
  };
  editExtension(scope, change, { refactors: true });
}
