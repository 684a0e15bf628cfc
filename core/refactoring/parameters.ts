import { moveItem } from '../binding/namedList';
import { EventsScope } from '../events/EventsScope';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { ensureOwnParameters } from '../events/extensions/ensureOwnParameters';
import { type EventsVisitor, type ParameterPlace, walkEvents } from '../events/walkEvents';
import type { NameUse } from '../expressions/names';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import type { ParameterMetadataContainer } from '../metadata/ParameterMetadataContainer';
import { ParameterMetadataTools } from '../metadata/ParameterMetadataTools';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Project } from '../project/Project';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { findFormerContent, keepFormerContent } from '../serialization/formerContent';
import { familyOf } from '../tables/valueTypes';
import {
  type Call,
  type ChangeValues,
  FunctionCalls,
  type FunctionOwner,
  keeperOf,
  withReaders,
} from './FunctionCalls';
import { renameMembers } from './objects';
import { renamingVisitor } from './renameInEvents';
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
  extension: EventsFunctionsExtension,
  functionName: string,
  from: number,
  to: number,
): void => moveParameter(project, extension, null, functionName, from - 1, to - 1);

export {
  moveParameter as moveBehaviorEventsFunctionParameter,
  moveParameter as moveObjectEventsFunctionParameter,
};

function moveParameter(
  project: Project,
  extension: EventsFunctionsExtension,
  owner: FunctionOwner,
  functionName: string,
  from: number,
  to: number,
): void {
  const moved = (owner ?? extension).eventsFunctions.functions.find(({ name }) => name === functionName);
  // An action with an operator follows its getter, together with which it is moved.
  if (!moved || moved.functionType === EventsFunction.ActionWithOperator) return;
  const calls = new FunctionCalls(project, extension, owner, moved);
  const { offsetInInstructions: shift } = calls;
  moved.sentence = movePlaceholders(moved.sentence, from + shift, to + shift);
  const { parameters } = moved.parameters;
  const reordered = { parameters: [...parameters] };
  moveItem(reordered.parameters, from, to);
  const behaviors = findBehaviorsOfOtherObject(moved.parameters, reordered);
  calls.change((values, call) => {
    const { offset, isExpression } = call;
    if (!isExpression || values.length > Math.min(from, to) + offset) {
      // Omitted values must be filled in when others follow them.
      while (values.length <= Math.max(from, to) + offset) {
        const omitted = isExpression ? parameters[values.length - offset] : undefined;
        values.push(omitted?.valueType.defaultValue ?? '');
      }
      moveItem(values, from + offset, to + offset);
    }
    for (const { position, formerObject, object } of behaviors) {
      // Calls may leave it out on purpose.
      const isOmitted = !values[position + offset] && reordered.parameters[position]?.isOptional();
      if (!isOmitted) passFittingBehavior(values, call, reordered, position, formerObject, object);
    }
  });
}

type ParameterList = Pick<ParameterMetadataContainer, 'parameters'>;

/** In another order, a behavior may belong to another object. */
function findBehaviorsOfOtherObject(before: ParameterList, after: ParameterList) {
  const findObject = (list: ParameterList, behavior: ParameterMetadata) =>
    list.parameters[
      ParameterMetadataTools.getObjectParameterIndexFor(list, list.parameters.indexOf(behavior))
    ];
  return after.parameters.flatMap((parameter, position) => {
    const [formerObject, object] = [findObject(before, parameter), findObject(after, parameter)];
    return parameter.valueType.isBehavior() && object !== formerObject
      ? { position, formerObject, object }
      : [];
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

// --- The behaviors that calls pass

type FunctionParameter = [
  project: Project,
  extension: EventsFunctionsExtension,
  owner: FunctionOwner,
  eventsFunction: EventsFunction,
  /** Among the function's own parameters. */
  position: number,
];

/**
 * After a parameter got another type: where that is a behavior, calls without one or with another one of their object get one
 * that fits. Other values stay, and are shown as errors.
 */
export function fillEventsFunctionBehavior(
  ...[project, extension, owner, called, position]: FunctionParameter
): void {
  const { parameters } = called;
  const { valueType } = parameters.parameters[position] ?? {};
  if (!valueType?.isBehavior()) return;
  new FunctionCalls(project, extension, owner, called).change((values, call) => {
    const present = values[position + call.offset];
    const objectName = findGivenObject(values, call, parameters, position);
    const { objects } = call.scope.containers;
    const type = present && objects.getTypeOfBehaviorInObjectOrGroup(objectName, present, true);
    if (!present || (type && type !== valueType.extraInfo))
      passFittingBehavior(values, call, parameters, position, type, valueType.extraInfo);
  });
}

/** A behavior that a call passed while its parameter had another type, or belonged to another object parameter. */
interface FormerBehavior {
  readonly callKey: string;
  readonly typeOrObject: unknown;
  readonly name: string;
}

/**
 * Has a call pass a behavior that fits the present type or object of the parameter: the one that it passed when that was the same
 * before, else its present one, else the first that the object has. If there is none, the present value stays.
 */
function passFittingBehavior(
  values: string[],
  call: Call,
  list: ParameterList,
  position: number,
  formerTypeOrObject: unknown,
  typeOrObject: unknown,
): void {
  const parameter = list.parameters[position] as ParameterMetadata;
  const index = position + call.offset;
  const present = values[index] ?? '';
  const known = findFormerContent<readonly FormerBehavior[]>(call.keeper, parameter) ?? [];
  const former = known.find((each) => each.callKey === call.key && each.typeOrObject === typeOrObject);
  const others = known.filter((each) => each !== former);
  const objectName = findGivenObject(values, call, list, position);
  const preferred = [former?.name ?? '', present];
  const fitting = findBehavior(objectName, parameter.getExtraInfo(), call.scope, preferred);
  const isReplaced = fitting !== '' && fitting !== present;
  if (isReplaced && present)
    others.unshift({ callKey: call.key, typeOrObject: formerTypeOrObject, name: present });
  if (isReplaced) insertValue(values, index, fitting, 1);
  if (others.length > 0 || former) keepFormerContent(call.keeper, parameter, others);
}

/** The object to which a behavior at this position belongs. */
function findGivenObject(
  values: readonly string[],
  call: Call,
  list: ParameterList,
  position: number,
): string {
  const objectPosition = ParameterMetadataTools.getObjectParameterIndexFor(list, position);
  if (objectPosition < 0) return '';
  const index = objectPosition + call.offset;
  return (index < 0 ? call.objectName : values[index]) ?? '';
}

/** The first behavior of a type that an object has, or one of that type that is preferred; empty if there is none. */
function findBehavior(
  objectName: string,
  type: string,
  { containers: { objects } }: EventsScope,
  preferred: readonly string[] = [],
): string {
  const { items } = objects.getBehaviorNamesInObjectOrGroup(objectName, type, true);
  return preferred.find((name) => items.includes(name)) ?? items[0] ?? '';
}

// --- Their number. What follows in a call, also the operator and its value, stays with its own parameter.

/** The removal of a parameter. Instructions, and the fields of events, keep under it what they have lost with the parameter. */
interface Removal {
  readonly position: number;
}
/** By the names of removed parameters, until there is another one of that name. */
const removals = new WeakMap<EventsFunction, Map<string, Removal>>();

/** A text before and after its calls lost a value. Once somebody has changed it, nobody knows which call had which value. */
interface Loss {
  readonly slot: string;
  readonly before: string;
  readonly after: string;
}
/** The slot of the value that an instruction passed itself, and that is gone as a whole. */
const ownSlot = 'own';

const findLosses = (keeper: object, removal: Removal | undefined): readonly Loss[] =>
  (removal && findFormerContent<readonly Loss[]>(keeper, removal)) ?? [];

const keepLoss = (keeper: object, removal: Removal, loss: Loss): void =>
  keepFormerContent(keeper, removal, [...findLosses(keeper, removal), loss]);

/** Tells a text from the others of its instruction. Empty ones don't count: they come and go with other parameters. */
function slotOf({ instruction, siblings, index }: ParameterPlace, removedIndex?: number): string {
  if (!instruction) return String(index);
  const isCounted = (value: string, at: number) => value && at !== removedIndex;
  return siblings.map((value, at) => (at === index ? '#' : isCounted(value, at) ? '.' : '')).join('');
}

/** Before a parameter is removed: calls and the sentence lose it. */
export function removeEventsFunctionParameter(
  ...[project, extension, owner, called, position]: FunctionParameter
): void {
  if (called.functionType === EventsFunction.ActionWithOperator) return;
  const calls = new FunctionCalls(project, extension, owner, called);
  shiftPlaceholders(calls, position, -1);
  const removal: Removal = { position };
  removals.set(called, new Map(removals.get(called)).set(nameOf(called, position), removal));
  /** The value that they passed calls the function, too: without its own value, it would come back wrong. */
  const nesting = new Set<object>();
  calls.changeTexts((before, at, changeCallsIn) => {
    const isInCall = calls.isInstruction(at.instruction);
    const removedIndex = isInCall ? position + calls.offsetInInstructions : undefined;
    const after = changeCallsIn(before, (values, { offset, keeper }) => {
      if (at.index === removedIndex) nesting.add(keeper);
      values.splice(position + offset, 1);
    });
    if (after !== before) keepLoss(keeperOf(at), removal, { slot: slotOf(at, removedIndex), before, after });
    return after;
  });
  calls.changeInstructions((values, { offset, keeper }) => {
    const [value] = values.splice(position + offset, 1);
    if (value && !nesting.has(keeper)) keepLoss(keeper, removal, { slot: ownSlot, before: value, after: '' });
  });
}

/**
 * Before a parameter is inserted: calls get theirs back if one of this name was removed. Otherwise they get an empty value,
 * or for a behavior the first of that type that their object has.
 */
export function insertEventsFunctionParameter(
  ...[project, extension, owner, called, position, name = '', behaviorType = '']: [
    ...FunctionParameter,
    name?: string,
    behaviorType?: string,
  ]
): void {
  if (called.functionType === EventsFunction.ActionWithOperator) return;
  const calls = new FunctionCalls(project, extension, owner, called);
  shiftPlaceholders(calls, position, 1);
  undoRemoval(calls, position, name, (values, call) => {
    const objectName = findGivenObject(values, call, called.parameters, position);
    const behavior = behaviorType && findBehavior(objectName, behaviorType, call.scope);
    insertValue(values, position + call.offset, behavior);
  });
}

/** After a parameter was renamed: calls without a value for it get theirs back if one of its new name was removed. */
export function restoreEventsFunctionParameterValues(
  ...[project, extension, owner, called, position]: FunctionParameter
): void {
  const name = nameOf(called, position);
  if (removals.get(called)?.has(name))
    undoRemoval(new FunctionCalls(project, extension, owner, called), position, name);
}

/** Gives calls back what they lost. For a new parameter, `insertNew` changes those that have lost nothing. */
function undoRemoval(calls: FunctionCalls, position: number, name: string, insertNew?: ChangeValues): void {
  const removal = removals.get(calls.called)?.get(name);
  removals.get(calls.called)?.delete(name);
  calls.changeTexts((text, at, changeCallsIn) => {
    let isGiven = false;
    const takeOut: ChangeValues = (values, { offset }) => {
      const [value] = values.splice(position + offset, 1);
      isGiven ||= !!value;
    };
    const after = insertNew ? text : changeCallsIn(text, takeOut);
    const slot = slotOf(at);
    const losses = findLosses(keeperOf(at), removal);
    const loss = losses.find((each) => each.after === after && each.slot === slot);
    if (removal && loss && !isGiven)
      return changeCallsIn(loss.before, (values, { offset }) =>
        insertValue(values, position + offset, ...values.splice(removal.position + offset, 1)),
      );
    return insertNew ? changeCallsIn(text, insertNew) : text;
  });
  calls.changeInstructions((values, call) => {
    const index = position + call.offset;
    const value = findLosses(call.keeper, removal).find(({ slot }) => slot === ownSlot)?.before;
    if (!value) insertNew?.(values, call);
    else if (insertNew) insertValue(values, index, value);
    else if (!values[index]) insertValue(values, index, value, 1);
  });
}

/** How many calls pass a value for a parameter. */
export function countEventsFunctionParameterValues(
  ...[project, extension, owner, called, position]: FunctionParameter
): number {
  const calls = new FunctionCalls(project, extension, owner, called);
  let count = 0;
  const countValue: ChangeValues = (values, { offset }) => {
    if (values[position + offset]) count++;
  };
  calls.changeTexts((text, _at, changeCallsIn) => {
    changeCallsIn(text, countValue);
    return text;
  });
  calls.changeInstructions(countValue);
  return count;
}

const nameOf = ({ parameters }: EventsFunction, position: number): string =>
  parameters.parameters[position]?.name ?? '';

/** Keeps the sentence about the same parameters. */
function shiftPlaceholders(calls: FunctionCalls, position: number, shift: 1 | -1): void {
  const { called, offsetInInstructions: offset } = calls;
  const lastPlaceholder = offset + called.parameters.parameters.length - 1;
  called.sentence = called.sentence.replace(/_PARAM(\d+)_/g, (placeholder, digits: string) => {
    const index = Number(digits);
    // Users may write the sentence before they add its parameters.
    if (index < position + offset || index > lastPlaceholder) return placeholder;
    return shift < 0 && index === position + offset ? '' : `_PARAM${index + shift}_`;
  });
}

/** Values at the end may be omitted. */
function insertValue(values: string[], index: number, value = '', replacedCount = 0): void {
  while (value && values.length < index) values.push('');
  if (value || index < values.length) values.splice(index, replacedCount, value);
}
