/** Changes to the parameters of the scope's function, with all that has to follow them in its events and its callers. */
import type { EventsFunction, ParameterMetadata, ParameterMetadataContainer } from '@core/library';
import { type EditOptions, refactorWithSteps } from '@editor/project/edits/edit';
import { type CopiedItem, NamedItemsClipboard, pasteNamedItems } from '@editor/project/lists/pasteNamedItems';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { ProjectScopedContainersAccessor as Accessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { FunctionParameterIndexOffsets } from '../functionTypes';
import { initializeBehaviorParameter } from '../requiredBehaviors';
import {
  editExtension,
  findFunctionsContainer,
  getEntity,
  getReaders,
  isLifecycleFunctionName,
  refactorCalls,
} from './ExtensionScope';

export const parametersClipboard = new NamedItemsClipboard(
  'Parameters',
  'serializedParameter',
  () => new vn.ParameterMetadata(),
);

export function getFunction({ eventsFunction }: EventsScope): EventsFunction {
  if (!eventsFunction) throw new Error('The scope has no function.');
  return eventsFunction;
}

/** The leading parameters that stand for the object, and for its behavior. */
export const getFixedParametersCount = (scope: EventsScope): number =>
  scope.eventsBasedBehavior ? 2 : scope.eventsBasedObject ? 1 : 0;

export function getParameterIndexOffset(scope: EventsScope): number {
  if (scope.eventsBasedBehavior) return FunctionParameterIndexOffsets.BehaviorFunction;
  return FunctionParameterIndexOffsets[scope.eventsBasedObject ? 'ObjectFunction' : 'FreeFunction'];
}

/** The game engine calls it, with parameters that can't be changed. */
export const isLifecycleFunction = (scope: EventsScope): boolean =>
  isLifecycleFunctionName(scope, getFunction(scope).getName());

/** An action with an operator has those of its getter, and the value. */
export function getShownParameters(scope: EventsScope): ParameterMetadataContainer {
  const container = findFunctionsContainer(scope);
  const eventsFunction = getFunction(scope);
  return container ? eventsFunction.getParametersForEvents(container) : eventsFunction.getParameters();
}

/** A safe name that no other parameter, variable or object of the scope has. */
export function getUniqueParameterName(accessor: Accessor, wantedName: string, currentName?: string): string {
  const scope = accessor.getScope();
  const eventsFunction = getFunction(scope);
  const parameters = eventsFunction.getParameters();
  const containers = accessor.get();
  const isLocalVariable = vn.WholeProjectRefactorer.isLocalVariableWhereUsed;
  const users = [eventsFunction, ...getReaders(scope, eventsFunction)];
  return generateUniqueName(
    vn.Project.getSafeName(wantedName),
    (name) =>
      name !== currentName &&
      (parameters.hasParameterNamed(name) ||
        containers.getVariablesContainersList().has(name) ||
        containers.getObjectsContainersList().hasObjectOrGroupNamed(name) ||
        (currentName !== undefined && isLocalVariable(containers.place, users, currentName, name))),
  );
}

const refactor = <Result>(
  scope: EventsScope,
  options: EditOptions | undefined,
  change: () => Result,
): Result => editExtension(scope, change, { ...options, refactors: true });

const loadParameter = (parameter: ParameterMetadata, name: string, content: object): ParameterMetadata => {
  unserializeFromJSObject(parameter, { ...content, name });
  return parameter;
};

/** Calls get a behavior for one that requires it. */
function insertParameter(
  scope: EventsScope,
  name: string,
  position: number,
  content: object = {},
): ParameterMetadata {
  const { project, eventsFunctionsExtension: extension } = scope;
  const inserted = loadParameter(new vn.ParameterMetadata(), name, content);
  const behaviorType = inserted.getValueTypeMetadata().isBehavior() ? inserted.getExtraInfo() : '';
  inserted.delete();
  const eventsFunction = getFunction(scope);
  const at = Math.max(position, getFixedParametersCount(scope));
  if (extension)
    refactorCalls(scope, eventsFunction, () =>
      vn.WholeProjectRefactorer.insertEventsFunctionParameter(
        project,
        extension,
        getEntity(scope),
        eventsFunction,
        at,
        name,
        behaviorType,
      ),
    );
  return loadParameter(eventsFunction.getParameters().insertNewParameter(name, at), name, content);
}

/** The types of variables, as parameter types. */
const parameterTypes: Record<string, string | undefined> = { number: 'expression', boolean: 'yesorno' };

export function addParameter(
  accessor: Accessor,
  { name, type = 'objectList', position }: { name?: string; type?: string; position?: number } = {},
  options?: EditOptions,
): ParameterMetadata {
  const scope = accessor.getScope();
  const at = position ?? getFunction(scope).getParameters().getParametersCount();
  const uniqueName = getUniqueParameterName(accessor, name || 'Parameter');
  return refactor(scope, options, () =>
    insertParameter(scope, uniqueName, at).setType(parameterTypes[type] ?? type),
  );
}

export function duplicateParameter(accessor: Accessor, source: ParameterMetadata): ParameterMetadata {
  const scope = accessor.getScope();
  const name = getUniqueParameterName(accessor, source.getName());
  const position = getFunction(scope).getParameters().getParameterPosition(source) + 1;
  const content = serializeToJSObject(source) as object;
  return refactor(scope, undefined, () => insertParameter(scope, name, position, content));
}

/** How many calls lose a value with the parameter, until one of its name is added again. */
export function countParameterValues(accessor: Accessor, parameter: ParameterMetadata): number {
  const scope = accessor.getScope();
  const { project, eventsFunctionsExtension: extension } = scope;
  const eventsFunction = getFunction(scope);
  const position = eventsFunction.getParameters().getParameterPosition(parameter);
  return extension
    ? vn.WholeProjectRefactorer.countEventsFunctionParameterValues(
        project,
        extension,
        getEntity(scope),
        eventsFunction,
        position,
      )
    : 0;
}

/** Events that use it stay as they are, and show the error. */
export function removeParameter(
  accessor: Accessor,
  parameter: ParameterMetadata,
  options?: EditOptions,
): void {
  const scope = accessor.getScope();
  const { project, eventsFunctionsExtension: extension } = scope;
  const eventsFunction = getFunction(scope);
  const parameters = eventsFunction.getParameters();
  const position = parameters.getParameterPosition(parameter);
  refactor(scope, options, () => {
    if (extension)
      refactorCalls(scope, eventsFunction, () =>
        vn.WholeProjectRefactorer.removeEventsFunctionParameter(
          project,
          extension,
          getEntity(scope),
          eventsFunction,
          position,
        ),
      );
    // The first of its name is removed, and two objects may have behaviors of the same name.
    parameters.moveParameter(position, 0);
    parameters.removeParameter(parameter.getName());
  });
}

export function moveParameter(accessor: Accessor, from: number, to: number, options?: EditOptions): void {
  const scope = accessor.getScope();
  const {
    project,
    eventsFunctionsExtension: extension,
    eventsBasedBehavior: behavior,
    eventsBasedObject: object,
  } = scope;
  if (!extension || from === to) return;
  const eventsFunction = getFunction(scope);
  const offset = getParameterIndexOffset(scope);
  const move = [eventsFunction.getName(), from + offset, to + offset] as const;
  const refactorer = vn.WholeProjectRefactorer;
  const change = () => {
    if (behavior) refactorer.moveBehaviorEventsFunctionParameter(project, extension, behavior, ...move);
    else if (object) refactorer.moveObjectEventsFunctionParameter(project, extension, object, ...move);
    else refactorer.moveEventsFunctionParameter(project, extension, ...move);
    eventsFunction.getParameters().moveParameter(from, to);
  };
  refactor(scope, options, () => refactorCalls(scope, eventsFunction, change));
}

/** What the refactorings of a function's own events start with. */
function getRefactoringContext(accessor: Accessor) {
  const scope = accessor.getScope();
  return [
    scope.project,
    accessor.get(),
    getFunction(scope),
    accessor.getInnermostObjectsContainer(),
  ] as const;
}

/** Gives it the closest name that is valid, and the values of a deleted parameter that had this name. */
export function renameParameter(
  accessor: Accessor,
  parameter: ParameterMetadata,
  wantedName: string,
  options?: EditOptions,
): void {
  const scope = accessor.getScope();
  const { project, eventsFunctionsExtension: extension } = scope;
  const eventsFunction = getFunction(scope);
  const oldName = parameter.getName();
  const newName = getUniqueParameterName(accessor, wantedName, oldName);
  if (!wantedName || newName === oldName) return;
  const change = () => {
    vn.WholeProjectRefactorer.renameParameter(
      ...getRefactoringContext(accessor),
      oldName,
      newName,
      parameter,
    );
    parameter.setName(newName);
  };
  const restoreValues = () => {
    const position = eventsFunction.getParameters().getParameterPosition(parameter);
    if (extension)
      vn.WholeProjectRefactorer.restoreEventsFunctionParameterValues(
        project,
        extension,
        getEntity(scope),
        eventsFunction,
        position,
      );
  };
  refactor(scope, options, () => {
    refactorWithSteps([oldName], change);
    refactorCalls(scope, eventsFunction, restoreValues);
  });
}

/** Carries the parameter's new type over to the function's events and to its calls, also to those of the undo steps. */
function followParameterType(accessor: Accessor, parameter: ParameterMetadata): void {
  const name = parameter.getName();
  refactorWithSteps([name], () =>
    vn.WholeProjectRefactorer.changeParameterType(...getRefactoringContext(accessor), name),
  );
  fillBehaviorInCalls(accessor.getScope(), parameter);
}

/** Has calls pass a behavior of the type that the parameter requires, if it is one. */
export function fillBehaviorInCalls(
  scope: EventsScope,
  parameter: ParameterMetadata,
  options?: EditOptions,
): void {
  const { project, eventsFunctionsExtension: extension } = scope;
  const eventsFunction = getFunction(scope);
  const position = eventsFunction.getParameters().getParameterPosition(parameter);
  if (!extension || !parameter.getValueTypeMetadata().isBehavior()) return;
  const fill = () =>
    vn.WholeProjectRefactorer.fillEventsFunctionBehavior(
      project,
      extension,
      getEntity(scope),
      eventsFunction,
      position,
    );
  refactor(scope, options, () => refactorCalls(scope, eventsFunction, fill));
}

/** Runs a change of the parameter's value type. One that requires another behavior is named after it. */
export function changeParameterType(
  accessor: Accessor,
  parameter: ParameterMetadata,
  change: () => void,
  options?: EditOptions,
): void {
  const scope = accessor.getScope();
  const formerExtraInfo = parameter.getExtraInfo();
  refactor(scope, options, () => {
    change();
    if (parameter.getExtraInfo() !== formerExtraInfo)
      initializeBehaviorParameter(accessor, getFunction(scope), parameter);
    followParameterType(accessor, parameter);
  });
}

/**
 * Runs a change of what an expression returns, or of the getter whose value an action with operator changes. Events that
 * return the value or name it follow, also those of the undo steps.
 */
export function changeReturnType(accessor: Accessor, change: () => void, options?: EditOptions): void {
  const scope = accessor.getScope();
  const eventsFunction = getFunction(scope);
  const follow = () => {
    if (eventsFunction.isExpression())
      vn.PropertyFunctionGenerator.updateReturnActionType(scope.project, eventsFunction);
    vn.WholeProjectRefactorer.changeParameterType(...getRefactoringContext(accessor), 'Value');
  };
  refactor(scope, options, () => {
    change();
    refactorWithSteps(['SetReturnNumber', 'SetReturnString', 'Value'], follow);
  });
}

export const copyParameter = (parameter: ParameterMetadata): void =>
  parametersClipboard.write([
    {
      name: parameter.getName(),
      type: parameter.getType(),
      content: serializeToJSObject(parameter) as object,
    },
  ]);

/** Returns the name of the parameter to show. The fixed parameters are never replaced. */
export function pasteParameters(
  accessor: Accessor,
  position: number,
  confirmReplacement: (names: string[]) => Promise<boolean>,
): Promise<string | null> {
  const scope = accessor.getScope();
  const parameters = getFunction(scope).getParameters();
  const fixedCount = getFixedParametersCount(scope);
  const has = ({ name }: CopiedItem) => parameters.isAlive && parameters.hasParameterNamed(name);
  const isFixed = (item: CopiedItem) =>
    has(item) && parameters.getParameterPosition(parameters.getParameter(item.name)) < fixedCount;
  return pasteNamedItems(parametersClipboard.readLoadable(), {
    fits: (item) => !isFixed(item),
    has,
    insert: (items) =>
      refactor(scope, undefined, () => {
        for (const [index, item] of items.entries()) {
          const name = getUniqueParameterName(accessor, item.name);
          const at = Math.max(position, fixedCount) + index;
          const added = insertParameter(scope, name, at, item.content);
          followParameterType(accessor, added);
        }
      }),
    confirmReplacement: (items) => confirmReplacement(items.map(({ name }) => name)),
    replace: (items) =>
      refactor(scope, undefined, () => {
        for (const { name, content } of items.filter(has))
          followParameterType(accessor, loadParameter(parameters.getParameter(name), name, content));
      }),
  });
}
