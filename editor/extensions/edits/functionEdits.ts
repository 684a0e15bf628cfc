/** Adds, renames, moves and removes functions, and keeps the events that use them working. */

import type { EventsFunction, EventsFunctionsExtension, FunctionFolderOrFunction } from '@core/library';
import { type EditOptions, edit, refactorWithSteps } from '@editor/project/edits/edit';
import { distrustPastedJavaScript } from '@editor/project/extensions';
import { deleteFolderWithSubfolders, getOrCreateFolderByPath, type NodePlace } from '@editor/project/folders';
import type { ProjectItemReference } from '@editor/project/items/ProjectItemChange';

import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { generateUniqueName } from '@foundation/generateUniqueName';
import {
  type CopiedPart,
  type ExtensionScope,
  editExtension,
  ensureProperParameters,
  type FunctionScope,
  getEntity,
  getFunctionsContainer,
  isLifecycleFunctionName,
  isObjectExpressionName,
} from './ExtensionScope';
import { getParameterIndexOffset } from './parameters';

export type FunctionPlace = NodePlace<FunctionFolderOrFunction>;

export interface NewFunctionChoice {
  functionType: number;
  /** Null for a free name. */
  name: string | null;
}

function insertEmptyFunction(owner: ExtensionScope, name: string, { folder, position }: FunctionPlace) {
  const functions = getFunctionsContainer(owner);
  const freeName = generateUniqueName(
    name,
    (candidate) => functions.hasEventsFunctionNamed(candidate) || isObjectExpressionName(owner, candidate),
  );
  return functions.insertNewEventsFunctionInFolder(freeName, folder, position);
}

/** Conditions and expressions start with the events that return their result. */
export const addFunction = (
  owner: ExtensionScope,
  choice: NewFunctionChoice,
  place: FunctionPlace,
): FunctionScope =>
  editExtension(owner, () => {
    const eventsFunction = insertEmptyFunction(owner, choice.name ?? 'Function', place);
    eventsFunction.setFunctionType(choice.functionType);
    const generator = vn.PropertyFunctionGenerator;
    if (eventsFunction.isExpression()) generator.generateExpressionSkeleton(owner.project, eventsFunction);
    else if (eventsFunction.isCondition()) generator.generateConditionSkeleton(owner.project, eventsFunction);
    ensureProperParameters(owner);
    return { ...owner, eventsFunction };
  });

/** Throws, and inserts nothing, when the record is damaged. */
function insertSerializedFunction(
  owner: ExtensionScope,
  name: string,
  record: unknown,
  place: FunctionPlace,
) {
  const functions = getFunctionsContainer(owner);
  const copy = insertEmptyFunction(owner, name, place);
  const [freeName, group] = [copy.getName(), copy.getGroup()];
  try {
    unserializeFromJSObject(copy, record, 'unserializeFrom', owner.project);
  } catch (error) {
    copy.setName(freeName);
    functions.removeEventsFunction(freeName);
    throw error;
  }
  // The record has the name and the folder of the original.
  copy.setName(freeName);
  copy.setGroup(group);
  return copy;
}

/** Inserts a copy of a function of any owner, under a free name. Throws when the record is damaged. */
export const pasteFunction = (
  owner: ExtensionScope,
  { name, record, isTrusted }: Omit<CopiedPart, 'extensionName'>,
  place: FunctionPlace,
): FunctionScope =>
  editExtension(owner, () => {
    const eventsFunction = insertSerializedFunction(owner, name, record, place);
    if (!isTrusted) distrustPastedJavaScript(owner.eventsFunctionsExtension, eventsFunction);
    const { parameters } = eventsFunction.getParameters();
    const [first] = parameters;
    // Free functions take lists instead, and their sentences count from 1.
    const wasMethod = first?.getType() === 'object';
    const formerPlaces = wasMethod ? [...parameters] : [undefined, ...parameters];
    if (wasMethod && !getEntity(owner)) first.setType('objectList');
    ensureProperParameters(owner);
    const renumber = (placeholder: string, index: string) => {
      const parameter = formerPlaces[Number(index)];
      return parameter
        ? `_PARAM${parameters.indexOf(parameter) + getParameterIndexOffset(owner)}_`
        : placeholder;
    };
    eventsFunction.setSentence(eventsFunction.getSentence().replace(/_PARAM(\d+)_/g, renumber));
    return { ...owner, eventsFunction };
  });

/** Returns the new name: the wanted one, made safe and unique. */
export function renameFunction(scope: FunctionScope, wantedName: string): string {
  const oldName = scope.eventsFunction.getName();
  const newName = generateUniqueName(
    vn.Project.getSafeName(wantedName),
    (name) =>
      name !== oldName &&
      (isLifecycleFunctionName(scope, name) ||
        isObjectExpressionName(scope, name) ||
        getFunctionsContainer(scope).hasEventsFunctionNamed(name)),
  );
  if (newName !== oldName) setFunctionName(scope, newName);
  return newName;
}

/** The name must be safe and free. Calls of the function follow. */
export function setFunctionName(scope: FunctionScope, newName: string, options?: EditOptions): void {
  const { project, eventsFunctionsExtension: extension, eventsFunction } = scope;
  const { eventsBasedBehavior: behavior, eventsBasedObject: object } = scope;
  const oldName = eventsFunction.getName();
  const refactorer = vn.WholeProjectRefactorer;
  const change = () => {
    if (behavior) refactorer.renameBehaviorEventsFunction(project, extension, behavior, oldName, newName);
    else if (object) refactorer.renameObjectEventsFunction(project, extension, object, oldName, newName);
    else refactorer.renameEventsFunction(project, extension, oldName, newName);
    eventsFunction.setName(newName);
  };
  const from = getFunctionReference(scope, oldName);
  editExtension(scope, () => refactorWithSteps([oldName], change), {
    ...options,
    refactors: true,
    items: [{ from, to: { ...from, name: newName } }],
  });
}

/** How edits name a function of the scope. */
export const getFunctionReference = (scope: ExtensionScope, name: string): ProjectItemReference => ({
  kind: 'function',
  name,
  extensionName: scope.eventsFunctionsExtension.getName(),
  behaviorName: scope.eventsBasedBehavior?.getName(),
  objectName: scope.eventsBasedObject?.getName(),
});

/** Removes a function, or a folder with all that it holds: where only some of its functions are to go, it stays. */
export function removeFunctions(
  owner: ExtensionScope,
  node: FunctionFolderOrFunction,
  functions: readonly EventsFunction[] = [...node.items()],
): void {
  const isFolder = node.isFolder();
  const change = () => {
    for (const eventsFunction of functions)
      getFunctionsContainer(owner).removeEventsFunction(eventsFunction.getName());
    if (isFolder && [...node.items()].length === 0) deleteFolderWithSubfolders(node);
  };
  editExtension(owner, change, { refactors: true });
}

/** An action with operator only works next to its getter: neither moves without the other. */
function withCounterparts(owner: ExtensionScope, functions: readonly EventsFunction[]): EventsFunction[] {
  const getGetterName = ({ functionType, getterName, name }: EventsFunction) =>
    functionType === vn.EventsFunction.ActionWithOperator && getterName ? getterName : name;
  const getterNames = new Set(functions.map(getGetterName));
  const all = getFunctionsContainer(owner).functions.filter((each) => getterNames.has(getGetterName(each)));
  return [...new Set([...functions, ...all])];
}

/**
 * Moves a free function, or a folder of them, to another extension. Those of a folder keep their folder path. One that the
 * game calls by its name stays if the other extension has it, too. Returns the new names by the old ones.
 */
export function moveFunctionsToExtension(
  source: ExtensionScope,
  node: FunctionFolderOrFunction,
  destination: EventsFunctionsExtension,
): Map<string, string> {
  const { project, eventsFunctionsExtension: extension } = source;
  const target = { project, eventsFunctionsExtension: destination };
  const copy = (original: EventsFunction) => {
    const path = node.isFolder() ? original.getGroup().split('/').filter(Boolean) : [];
    const folder = getOrCreateFolderByPath(destination.getEventsFunctions().getRootFolder(), path);
    const place = { folder, position: folder.getChildrenCount() };
    return insertSerializedFunction(target, original.getName(), serializeToJSObject(original), place);
  };
  const canMove = ({ name }: EventsFunction) =>
    !isLifecycleFunctionName(target, name) || !getFunctionsContainer(target).hasEventsFunctionNamed(name);
  const originals = withCounterparts(source, [...node.items()]).filter(canMove);
  // An edit of its own, so that all are declared before any call is redirected: they may be in each other's arguments.
  const copies = editExtension(
    target,
    () => new Map(originals.map((original) => [original.getName(), copy(original)])),
    { refactors: true },
  );
  const newNames = new Map([...copies].map(([oldName, moved]) => [oldName, moved.getName()]));
  const extensionNames = [extension.getName(), destination.getName()] as const;
  const redirect = () => {
    destination.isUntrusted ||= extension.isUntrusted;
    for (const [oldName, moved] of copies) {
      vn.WholeProjectRefactorer.moveEventsFunction(
        project,
        extension,
        ...extensionNames,
        oldName,
        moved.getName(),
      );
      moved.setGetterName(newNames.get(moved.getGetterName()) ?? moved.getGetterName());
    }
  };
  edit(
    { kind: 'extensions', place: source, extensionNames },
    () => refactorWithSteps([...copies.keys()], redirect),
    { refactors: true },
  );
  removeFunctions(source, node, originals);
  return newNames;
}
