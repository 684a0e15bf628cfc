import { moveItem } from '../binding/namedList';
import { EventsScope } from '../events/EventsScope';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsContainer } from '../events/extensions/EventsFunctionsContainer';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { ensureOwnParameters } from '../events/extensions/ensureOwnParameters';
import { type EventsVisitor, walkEvents, walkProject } from '../events/walkEvents';
import type { NameUse } from '../expressions/names';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Project } from '../project/Project';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { familyOf } from '../tables/valueTypes';
import { renameMembers } from './objects';
import { renamingVisitor } from './renameInEvents';
import { rewriteCalls } from './rewriteCalls';
import { suitVariableInstructions } from './suitVariableInstructions';

// --- The leading parameters for the owner of a function

export const ensureBehaviorEventsFunctionsProperParameters = (
  extension: EventsFunctionsExtension,
  behavior: EventsBasedBehavior,
): void => ensureOwnParameters(extension, behavior);

export const ensureObjectEventsFunctionsProperParameters = (
  extension: EventsFunctionsExtension,
  object: EventsBasedObject,
): void => ensureOwnParameters(extension, object);

/** A function, and the actions with an operator that take its parameters because it is their getter. */
function withReaders(
  eventsFunction: EventsFunction,
  { functions }: EventsFunctionsContainer,
): EventsFunction[] {
  const readers = functions.filter(
    ({ functionType, getterName }) =>
      functionType === EventsFunction.ActionWithOperator && getterName === eventsFunction.name,
  );
  return [eventsFunction, ...readers];
}

// --- Names and types, which only the function's own events know

/** The parameter still has its old name. It must be given where others may have that name, too. */
export function renameParameter(
  _project: Project,
  containers: ProjectScopedContainers,
  eventsFunction: EventsFunction,
  _objects: ObjectsContainer,
  oldName: string,
  newName: string,
  given?: ParameterMetadata,
): void {
  const owner = ownerOf(containers);
  const { parameters } = owner
    ? eventsFunction.getParametersForEvents(owner.eventsFunctions)
    : eventsFunction.parameters;
  const parameter = given ?? parameters.find(({ name }) => name === oldName);
  if (!parameter) return;
  const renaming = { oldName, newName };
  const before = parameters.slice(0, parameters.indexOf(parameter));
  const objectName = before.findLast(({ valueType }) => valueType.isObject())?.name;
  const isMeant = (use: NameUse) => isParameter(use, parameter, objectName);
  walkFunction(eventsFunction, containers, renamingVisitor(renaming, isMeant));
  if (parameter.valueType.isObject()) renameMembers([eventsFunction.objectGroups], renaming);
}

/** The parameter has its new type already. */
export const changeParameterType = (
  _project: Project,
  containers: ProjectScopedContainers,
  eventsFunction: EventsFunction,
  _objects: ObjectsContainer,
  parameterName: string,
): void => walkFunction(eventsFunction, containers, suitVariableInstructions(new Set([parameterName])));

const ownerOf = ({ place }: ProjectScopedContainers) => place.behavior ?? place.object ?? place.extension;

function walkFunction(
  eventsFunction: EventsFunction,
  containers: ProjectScopedContainers,
  visitor: EventsVisitor,
): void {
  const { place } = containers;
  const owner = ownerOf(containers);
  for (const each of owner ? withReaders(eventsFunction, owner.eventsFunctions) : [eventsFunction])
    walkEvents(each.events, new EventsScope({ ...place, eventsFunction: each }), visitor);
}

/** Each type of parameter is named in places of its own: a behavior, for instance, with its object. */
function isParameter(use: NameUse, { valueType }: ParameterMetadata, objectName?: string): boolean {
  if (use.kind === 'value' && use.place.type === 'functionParameterName') return true;
  if (valueType.isObject()) return use.kind === 'object';
  if (valueType.isBehavior()) return use.kind === 'behavior' && use.objectName === objectName;
  if (valueType.isResource()) return use.kind === 'value' && familyOf(use.place.type) === 'resource';
  return (
    use.kind === 'variable' &&
    use.parents.length === 0 &&
    use.containers.some(({ sourceType }) => sourceType === VariablesContainer.Parameters)
  );
}

// --- Their order, which affects all callers. The parameters haven't moved yet.

/** Positions count as in the instruction, which starts with one more parameter than the function. */
export const moveEventsFunctionParameter = (
  project: Project,
  { name, eventsFunctions }: EventsFunctionsExtension,
  functionName: string,
  from: number,
  to: number,
): void => moveParameter(project, eventsFunctions, name, functionName, { from, to, implied: 1 });

export const moveBehaviorEventsFunctionParameter = (
  project: Project,
  extension: EventsFunctionsExtension,
  { name, eventsFunctions }: EventsBasedBehavior,
  functionName: string,
  from: number,
  to: number,
): void =>
  moveParameter(project, eventsFunctions, `${extension.name}::${name}`, functionName, {
    from,
    to,
    implied: 2,
  });

export const moveObjectEventsFunctionParameter = (
  project: Project,
  extension: EventsFunctionsExtension,
  { name, eventsFunctions }: EventsBasedObject,
  functionName: string,
  from: number,
  to: number,
): void =>
  moveParameter(project, eventsFunctions, `${extension.name}::${name}`, functionName, {
    from,
    to,
    implied: 1,
  });

interface Move {
  readonly from: number;
  readonly to: number;
  /** The number of parameters that expressions write before the parentheses, or not at all. */
  readonly implied: number;
}

function moveParameter(
  project: Project,
  functions: EventsFunctionsContainer,
  ownerType: string,
  functionName: string,
  { from, to, implied }: Move,
): void {
  const moved = functions.functions.find(({ name }) => name === functionName);
  // An action with an operator follows its getter, together with which it is moved.
  if (!moved || moved.functionType === EventsFunction.ActionWithOperator) return;
  moved.sentence = movePlaceholders(moved.sentence, from, to);
  const defaults = moved.parameters.parameters.map(({ valueType }) => valueType.defaultValue);
  rewriteArguments(project, functions, ownerType, moved, {
    ofInstruction(values) {
      while (values.length <= Math.max(from, to)) values.push('');
      moveItem(values, from, to);
    },
    ofExpression(values) {
      const [source, target] = [from - implied, to - implied];
      if (values.length <= Math.min(source, target)) return;
      // Omitted values must be filled in when others follow them.
      while (values.length <= Math.max(source, target))
        values.push(defaults[values.length + functions.ownParametersCount] ?? '');
      moveItem(values, source, target);
    },
  });
}

/** Keeps a sentence about the same parameters. */
function movePlaceholders(sentence: string, from: number, to: number): string {
  const order = Array.from({ length: Math.max(from, to) + 1 }, (_, index) => index);
  moveItem(order, from, to);
  return sentence.replace(/_PARAM(\d+)_/g, (placeholder, index: string) =>
    order.includes(Number(index)) ? `_PARAM${order.indexOf(Number(index))}_` : placeholder,
  );
}

// --- Their number. What follows in a call, also the operator and its value, stays with its own parameter.

type ParameterPlace = [
  project: Project,
  extension: EventsFunctionsExtension,
  owner: EventsBasedBehavior | EventsBasedObject | null,
  eventsFunction: EventsFunction,
  /** Among the function's own parameters. */
  position: number,
];

/** The values that calls have passed for one parameter, in their order, by what else these calls pass. */
type RemovedValues = Map<string, string[]>;
/** Those of the removed parameters, by name: one that comes back gets them again. */
const removedValues = new WeakMap<EventsFunction, Map<string, RemovedValues>>();

/** Finds what calls have lost with a parameter of this name. */
function readRemovedValues(called: EventsFunction, name: string) {
  const removed = new Map(
    [...(removedValues.get(called)?.get(name) ?? [])].map(([call, values]) => [call, [...values]]),
  );
  return (kind: CallKind, others: readonly string[]): string =>
    removed.get(describeCall(called, kind, others))?.shift() ?? '';
}

/** Before a parameter is inserted: calls get an empty value for it, or theirs if one of this name was removed. */
export function insertEventsFunctionParameter(...[...place]: [...ParameterPlace, name?: string]): void {
  const [project, extension, owner, called, position, name = ''] = place;
  const findValue = readRemovedValues(called, name);
  spliceParameter(1, [project, extension, owner, called, position], (values, index, kind) => {
    const value = findValue(kind, values);
    while (value && values.length < index) values.push('');
    if (value || index < values.length) values.splice(index, 0, value);
  });
}
/** After a parameter was renamed: calls without a value for it get theirs back if one of its new name was removed. */
export function restoreEventsFunctionParameterValues(...place: ParameterPlace): void {
  const [, , , called, position] = place;
  const name = called.parameters.parameters[position]?.name ?? '';
  if (!removedValues.get(called)?.has(name)) return;
  const findValue = readRemovedValues(called, name);
  visitArguments(place, 'rewrite', (values, index, kind) => {
    const value = values[index] ? '' : findValue(kind, values.toSpliced(index, 1));
    if (!value) return;
    while (values.length < index) values.push('');
    values[index] = value;
  });
}

/** Before a parameter is removed: calls and the sentence lose it. */
export function removeEventsFunctionParameter(...place: ParameterPlace): void {
  const [, , , called, position] = place;
  const removed: RemovedValues = new Map();
  spliceParameter(-1, place, (values, index, kind) => {
    const [value] = values.splice(index, 1);
    if (!value) return;
    const call = describeCall(called, kind, values);
    removed.set(call, [...(removed.get(call) ?? []), value]);
  });
  const name = called.parameters.parameters[position]?.name ?? '';
  removedValues.set(
    called,
    (removedValues.get(called) ?? new Map<string, RemovedValues>()).set(name, removed),
  );
}

/** How many calls pass a value for a parameter. */
export function countEventsFunctionParameterValues(...place: ParameterPlace): number {
  let count = 0;
  visitArguments(place, 'read', (values, index) => {
    if (values[index]) count++;
  });
  return count;
}

type CallKind = 'instruction' | 'expression';
type ArgumentVisitor = (values: string[], index: number, kind: CallKind) => void;

/** Calls inside of it are rewritten too, and values at the end may be omitted. */
function describeCall({ name }: EventsFunction, kind: CallKind, values: readonly string[]): string {
  const others = values.map((value) => (value.includes(name) ? '' : value));
  return JSON.stringify([kind, ...others.slice(0, others.findLastIndex(Boolean) + 1)]);
}

function spliceParameter(shift: 1 | -1, place: ParameterPlace, splice: ArgumentVisitor): void {
  const [, , owner, called, position] = place;
  if (called.functionType === EventsFunction.ActionWithOperator) return;
  const inInstruction = owner ? position : position + 1;
  const lastPlaceholder = inInstruction - position + called.parameters.parameters.length - 1;
  called.sentence = called.sentence.replace(/_PARAM(\d+)_/g, (placeholder, digits: string) => {
    const index = Number(digits);
    // Users may write the sentence before they add its parameters.
    if (index < inInstruction || index > lastPlaceholder) return placeholder;
    return shift < 0 && index === inInstruction ? '' : `_PARAM${index + shift}_`;
  });
  visitArguments(place, 'rewrite', splice);
}

function visitArguments(
  [project, extension, owner, called, position]: ParameterPlace,
  access: 'read' | 'rewrite',
  visit: ArgumentVisitor,
): void {
  const functions = (owner ?? extension).eventsFunctions;
  const ownerType = owner ? `${extension.name}::${owner.name}` : extension.name;
  const visitors = {
    ofInstruction: (values: string[]) => visit(values, owner ? position : position + 1, 'instruction'),
    ofExpression: (values: string[]) => visit(values, position - functions.ownParametersCount, 'expression'),
  };
  rewriteArguments(project, functions, ownerType, called, visitors, access);
}

/** Changes, in place, the values of every call of a function in the project. */
function rewriteArguments(
  project: Project,
  functions: EventsFunctionsContainer,
  ownerType: string,
  called: EventsFunction,
  rewrite: Record<'ofInstruction' | 'ofExpression', (values: string[]) => void>,
  access: 'read' | 'rewrite' = 'rewrite',
): void {
  const types = new Set(withReaders(called, functions).map(({ name }) => `${ownerType}::${name}`));
  const isCall = (use: NameUse) =>
    use.kind === 'expression' &&
    (functions.ownParametersCount === 0
      ? use.name === `${ownerType}::${called.name}`
      : use.name === called.name && use.ownerType === ownerType);
  // Expressions first: they are read by the declarations, which instructions match until they are changed.
  walkProject(project, {
    parameter(text, at, scope) {
      if (!text.includes(called.name)) return text;
      const written = rewriteCalls(text, at, scope, isCall, (values) => {
        rewrite.ofExpression(values);
        return values;
      });
      return access === 'read' ? text : written;
    },
  });
  walkProject(project, {
    instruction: ({ type, parameters }) => {
      if (types.has(type)) rewrite.ofInstruction(parameters);
    },
  });
}
