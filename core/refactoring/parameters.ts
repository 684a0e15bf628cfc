import { moveItem } from '../binding/namedList';
import { EventsScope } from '../events/EventsScope';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsContainer } from '../events/extensions/EventsFunctionsContainer';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { ensureOwnParameters } from '../events/extensions/ensureOwnParameters';
import type { Instruction } from '../events/Instruction';
import { type EventsVisitor, type ParameterPlace, walkEvents, walkProject } from '../events/walkEvents';
import type { NameUse } from '../expressions/names';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import type { ParameterMetadataContainer } from '../metadata/ParameterMetadataContainer';
import { ParameterMetadataTools } from '../metadata/ParameterMetadataTools';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Project } from '../project/Project';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { findFormerContent, keepFormerContent, takeFormerContent } from '../serialization/formerContent';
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
  const { parameters } = moved.parameters;
  const { ownParametersCount } = functions;
  const shift = implied - ownParametersCount;
  const reordered = { parameters: [...parameters] };
  moveItem(reordered.parameters, from - shift, to - shift);
  const changeBehaviors = followObjects(moved.parameters, reordered);
  const moveInText = (values: string[]) => {
    const [source, target] = [from - implied, to - implied];
    if (values.length <= Math.min(source, target)) return;
    // Omitted values must be filled in when others follow them.
    while (values.length <= Math.max(source, target))
      values.push(parameters[values.length + ownParametersCount]?.valueType.defaultValue ?? '');
    moveItem(values, source, target);
  };
  rewriteArguments(project, functions, ownerType, moved, {
    ofInstruction(values, instruction, scope) {
      while (values.length <= Math.max(from, to)) values.push('');
      moveItem(values, from, to);
      changeBehaviors(values, shift, scope, instruction);
    },
    inText(text, mapCalls, at) {
      let count = 0;
      return mapCalls(text, (values, scope, calledObject) => {
        moveInText(values);
        const call = `${at.index} ${count++}`;
        return changeBehaviors(values, -ownParametersCount, scope, keeperOf(at), call, calledObject);
      });
    },
  });
}

type ParameterList = Pick<ParameterMetadataContainer, 'parameters'>;

/**
 * In another order, a behavior may belong to another object. Calls then pass one that this object has: what they passed when it
 * was the object before, else their present one, else the first that fits.
 */
function followObjects(before: ParameterList, after: ParameterList) {
  const findObject = (list: ParameterList, behavior: ParameterMetadata) =>
    list.parameters[
      ParameterMetadataTools.getObjectParameterIndexFor(list, list.parameters.indexOf(behavior))
    ];
  const changed = after.parameters.flatMap((parameter, position) => {
    const [formerObject, object] = [findObject(before, parameter), findObject(after, parameter)];
    return parameter.valueType.isBehavior() && object !== formerObject
      ? { parameter, position, formerObject, object }
      : [];
  });
  /** `shift` is from the positions of the parameters to those of the values. */
  return (
    values: string[],
    shift: number,
    scope: EventsScope,
    keeper: object,
    call = '',
    calledObject = '',
  ): string[] => {
    for (const { parameter, position, formerObject, object } of changed) {
      const index = position + shift;
      const present = values[index] ?? '';
      // Calls may leave it out on purpose.
      if (!present && parameter.isOptional()) continue;
      const keyOfObject = (owner?: ParameterMetadata) => `${parameter.ptr} of ${owner?.ptr} ${call}`;
      const former = takeFormerContent<string>(keeper, keyOfObject(object)) ?? '';
      const objectName = findGivenObject(after, position, values, index, calledObject);
      const fitting = findBehavior(objectName, parameter.getExtraInfo(), scope, [former, present]);
      if (!fitting || fitting === present) continue;
      if (present) keepFormerContent(keeper, keyOfObject(formerObject), present);
      insertValue(values, index, fitting, 1);
    }
    return values;
  };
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

type FunctionParameter = [
  project: Project,
  extension: EventsFunctionsExtension,
  owner: EventsBasedBehavior | EventsBasedObject | null,
  eventsFunction: EventsFunction,
  /** Among the function's own parameters. */
  position: number,
];

/**
 * Before a parameter is inserted: calls get theirs back if one of this name was removed. Otherwise they get an empty value,
 * or for a behavior the first of that type that their object has.
 */
export function insertEventsFunctionParameter(
  ...[...place]: [...FunctionParameter, name?: string, behaviorType?: string]
): void {
  const [project, extension, owner, called, position, name = '', behaviorType = ''] = place;
  if (called.functionType === EventsFunction.ActionWithOperator) return;
  const inserted: FunctionParameter = [project, extension, owner, called, position];
  shiftPlaceholders(inserted, 1);
  restoreValues(inserted, name, true, behaviorType);
}

/**
 * After a parameter got another type: where that is a behavior, calls without one or with another one of their object get the
 * first that fits, or the one that they passed when the parameter had this type before. Other values stay, and are shown as
 * errors.
 */
export function fillEventsFunctionBehavior(...place: FunctionParameter): void {
  const [, , , { parameters }, position] = place;
  const parameter = parameters.parameters[position];
  if (!parameter?.valueType.isBehavior()) return;
  const wantedType = parameter.valueType.extraInfo;
  /** The keeper remembers what the call passed, which is told from its other ones by `call`. */
  const fill = (
    values: string[],
    scope: EventsScope,
    objectName: string,
    index: number,
    keeper: object,
    call = '',
  ) => {
    const { objects } = scope.containers;
    const typeOf = (name: string) => name && objects.getTypeOfBehaviorInObjectOrGroup(objectName, name, true);
    const keyOfType = (type: string) => `${parameter.ptr} ${type} ${call}`;
    const present = values[index] ?? '';
    const type = typeOf(present);
    if (present && (type === '' || type === wantedType)) return values;
    const former = findFormerContent<string>(keeper, keyOfType(wantedType)) ?? '';
    const fitting = findBehavior(objectName, wantedType, scope, [former]);
    if (!fitting) return values;
    if (present) keepFormerContent(keeper, keyOfType(type), present);
    return insertValue(values, index, fitting, 1);
  };
  visitCalls(place, {
    ofInstruction: (values, index, instruction, scope) =>
      fill(values, scope, findGivenObject(parameters, position, values, index), index, instruction),
    inText(text, index, mapCalls, at) {
      let count = 0;
      return mapCalls(text, (values, scope, calledObject) => {
        const objectName = findGivenObject(parameters, position, values, index, calledObject);
        return fill(values, scope, objectName, index, keeperOf(at), `${at.index} ${count++}`);
      });
    },
  });
}

/** The object to which a behavior belongs that is passed at this index. Expressions write the one that they call before it. */
function findGivenObject(
  parameters: ParameterList,
  position: number,
  values: readonly string[],
  index: number,
  calledObject = '',
): string {
  const objectPosition = ParameterMetadataTools.getObjectParameterIndexFor(parameters, position);
  if (objectPosition < 0) return '';
  const objectIndex = index - position + objectPosition;
  return (objectIndex < 0 ? calledObject : values[objectIndex]) ?? '';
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

/** After a parameter was renamed: calls without a value for it get theirs back if one of its new name was removed. */
export function restoreEventsFunctionParameterValues(...place: FunctionParameter): void {
  const name = nameOf(place);
  if (removedNames.get(place[3])?.has(name)) restoreValues(place, name, false);
}

/** Before a parameter is removed: calls and the sentence lose it. */
export function removeEventsFunctionParameter(...place: FunctionParameter): void {
  const [, , , called] = place;
  if (called.functionType === EventsFunction.ActionWithOperator) return;
  shiftPlaceholders(place, -1);
  const name = nameOf(place);
  removedNames.set(called, new Set(removedNames.get(called)).add(name));
  const key = keyOf(called, name);
  /** The value that they passed calls the function, too: without its own value, it would come back wrong. */
  const nesting = new Set<Instruction | undefined>();
  visitCalls(place, {
    ofInstruction(values, index, instruction) {
      const [value] = values.splice(index, 1);
      keepFormerContent(instruction, key, nesting.has(instruction) ? undefined : value);
    },
    inText(text, index, mapCalls, at, removedIndex) {
      const rest = mapCalls(text, (values) => {
        if (at.index === removedIndex) nesting.add(at.instruction);
        return values.toSpliced(index, 1);
      });
      const former: FormerText | undefined = rest === text ? undefined : { text, index };
      keepFormerContent(keeperOf(at), keyOfText(key, rest, at, removedIndex), former);
      return rest;
    },
  });
}

/** How many calls pass a value for a parameter. */
export function countEventsFunctionParameterValues(...place: FunctionParameter): number {
  let count = 0;
  const countValue = (values: string[], index: number) => {
    if (values[index]) count++;
    return values;
  };
  visitCalls(place, {
    ofInstruction: countValue,
    inText(text, index, mapCalls) {
      mapCalls(text, (values) => countValue(values, index));
      return text;
    },
  });
  return count;
}

const nameOf = ([, , , { parameters }, position]: FunctionParameter): string =>
  parameters.parameters[position]?.name ?? '';

/** Keeps the sentence about the same parameters. */
function shiftPlaceholders([, , owner, called, position]: FunctionParameter, shift: 1 | -1): void {
  const inInstruction = owner ? position : position + 1;
  const lastPlaceholder = inInstruction - position + called.parameters.parameters.length - 1;
  called.sentence = called.sentence.replace(/_PARAM(\d+)_/g, (placeholder, digits: string) => {
    const index = Number(digits);
    // Users may write the sentence before they add its parameters.
    if (index < inInstruction || index > lastPlaceholder) return placeholder;
    return shift < 0 && index === inInstruction ? '' : `_PARAM${index + shift}_`;
  });
}

// --- What calls lose with a parameter. Their instruction keeps it, so that none gets the value of another.

/** The parameters that functions have lost. */
const removedNames = new WeakMap<EventsFunction, ReadonlySet<string>>();

/** Under which an instruction keeps the value that it passed itself. */
const keyOf = ({ ptr }: EventsFunction, parameterName: string): string => `${ptr} ${parameterName}`;

/** Of the fields of events themselves, their conditions keep it: the record of an event is often copied. */
const keeperOf = ({ instruction, event }: ParameterPlace): object => instruction ?? event.conditions ?? event;

/** An expression before its calls lost the value at an index. */
interface FormerText {
  readonly text: string;
  readonly index: number;
}
/**
 * Under which an instruction keeps that: by what is left of the expression, and where it is. Once somebody has changed it,
 * nobody knows which call had which value.
 */
function keyOfText(key: string, rest: string, at: ParameterPlace, removedIndex?: number): string {
  if (!at.instruction) return `${key} ${at.index} ${rest}`;
  // Empty values don't count: they come and go with other parameters.
  const place = at.siblings.map((value, index) => {
    if (index === at.index) return '#';
    return value && index !== removedIndex ? '.' : '';
  });
  return `${key} ${place.join('')} ${rest}`;
}

function restoreValues(place: FunctionParameter, name: string, isNew: boolean, behaviorType = ''): void {
  const [, , , called, position] = place;
  const key = keyOf(called, name);
  const insertNew = (values: string[], index: number, scope: EventsScope, calledObject?: string) => {
    const objectName = findGivenObject(called.parameters, position, values, index, calledObject);
    return insertValue(values, index, behaviorType && findBehavior(objectName, behaviorType, scope));
  };
  visitCalls(place, {
    ofInstruction(values, index, instruction, scope) {
      const value = takeFormerContent<string>(instruction, key);
      if (isNew && !value) insertNew(values, index, scope);
      else if (isNew) insertValue(values, index, value);
      else if (value && !values[index]) insertValue(values, index, value, 1);
    },
    inText(text, index, mapCalls, at) {
      let isGiven = false;
      const takeOut = (values: string[]) => {
        isGiven ||= !!values[index];
        return values.toSpliced(index, 1);
      };
      const rest = isNew ? text : mapCalls(text, takeOut);
      const former = isGiven
        ? undefined
        : takeFormerContent<FormerText>(keeperOf(at), keyOfText(key, rest, at));
      if (former)
        return mapCalls(former.text, (values) =>
          insertValue(values, index, ...values.splice(former.index, 1)),
        );
      return isNew ? mapCalls(text, (values, ...call) => insertNew(values, index, ...call)) : text;
    },
  });
}

/** Values at the end may be omitted. */
function insertValue(values: string[], index: number, value = '', replacedCount = 0): string[] {
  while (value && values.length < index) values.push('');
  if (value || index < values.length) values.splice(index, replacedCount, value);
  return values;
}

/** Visits the calls of a function that may pass a value for its parameter, with the index of that. */
function visitCalls(
  [project, extension, owner, called, position]: FunctionParameter,
  visitor: {
    ofInstruction(values: string[], index: number, instruction: Instruction, scope: EventsScope): void;
    /** In an instruction that is a call itself, `ownIndex` is that of its own value. */
    inText(text: string, index: number, mapCalls: MapCalls, at: ParameterPlace, ownIndex?: number): string;
  },
): void {
  const functions = (owner ?? extension).eventsFunctions;
  const ownerType = owner ? `${extension.name}::${owner.name}` : extension.name;
  const ownIndex = owner ? position : position + 1;
  const index = position - functions.ownParametersCount;
  rewriteArguments(project, functions, ownerType, called, {
    ofInstruction: (values, ...at) => visitor.ofInstruction(values, ownIndex, ...at),
    inText: (text, mapCalls, at, isInCall) =>
      visitor.inText(text, index, mapCalls, at, isInCall ? ownIndex : undefined),
  });
}

/** Maps the values of all calls in a text. Methods are called on an object, which is none of their values. */
type MapCalls = (
  text: string,
  map: (values: string[], scope: EventsScope, calledObject: string) => string[],
) => string;

/** Changes the values of every call of a function in the project: those of instructions in place. */
function rewriteArguments(
  project: Project,
  functions: EventsFunctionsContainer,
  ownerType: string,
  called: EventsFunction,
  rewrite: {
    ofInstruction(values: string[], instruction: Instruction, scope: EventsScope): void;
    inText(text: string, mapCalls: MapCalls, at: ParameterPlace, isInCall: boolean): string;
  },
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
      const mapCalls: MapCalls = (source, map) =>
        rewriteCalls(source, at, scope, isCall, (values, objectName) => map(values, scope, objectName));
      return rewrite.inText(text, mapCalls, at, types.has(at.instruction?.type ?? ''));
    },
  });
  walkProject(project, {
    instruction(instruction, _isCondition, scope) {
      if (types.has(instruction.type)) rewrite.ofInstruction(instruction.parameters, instruction, scope);
    },
  });
}
