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
import { moveItem } from '../model/namedList';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { Project } from '../model/project/Project';
import { VariablesContainer } from '../model/variables/VariablesContainer';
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

/** The parameter still has its old name. */
export function renameParameter(
  _project: Project,
  containers: ProjectScopedContainers,
  eventsFunction: EventsFunction,
  _objects: ObjectsContainer,
  oldName: string,
  newName: string,
): void {
  const owner = ownerOf(containers);
  const { parameters } = owner
    ? eventsFunction.getParametersForEvents(owner.eventsFunctions)
    : eventsFunction.parameters;
  const parameter = parameters.find(({ name }) => name === oldName);
  if (!parameter) return;
  const renaming = { oldName, newName };
  const isMeant = (use: NameUse) => isParameter(use, parameter, parameters);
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

/** Each type of parameter is named in places of its own. */
function isParameter(
  use: NameUse,
  { name, valueType }: ParameterMetadata,
  parameters: readonly ParameterMetadata[],
): boolean {
  if (use.kind === 'value' && use.place.type === 'functionParameterName') return true;
  if (valueType.isObject()) return use.kind === 'object';
  if (valueType.isBehavior()) {
    const before = parameters.slice(
      0,
      parameters.findIndex((parameter) => parameter.name === name),
    );
    const object = before.findLast((parameter) => parameter.valueType.isObject());
    return use.kind === 'behavior' && use.objectName === object?.name;
  }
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
  move: Move,
): void {
  const moved = functions.functions.find(({ name }) => name === functionName);
  // An action with an operator follows its getter, together with which it is moved.
  if (!moved || moved.functionType === EventsFunction.ActionWithOperator) return;
  const { from, to, implied } = move;
  moved.sentence = movePlaceholders(moved.sentence, from, to);
  const types = new Set(withReaders(moved, functions).map(({ name }) => `${ownerType}::${name}`));
  const defaults = moved.parameters.parameters.map(({ valueType }) => valueType.defaultValue);
  const isCall = (use: NameUse) =>
    use.kind === 'expression' &&
    (functions.ownParametersCount === 0
      ? use.name === `${ownerType}::${functionName}`
      : use.name === functionName && use.ownerType === ownerType);
  walkProject(project, {
    instruction: ({ type, parameters }) => {
      if (!types.has(type)) return;
      while (parameters.length <= Math.max(from, to)) parameters.push('');
      moveItem(parameters, from, to);
    },
    parameter: (text, at, scope) =>
      text.includes(functionName)
        ? rewriteCalls(text, at, scope, isCall, (values) => {
            const [source, target] = [from - implied, to - implied];
            if (values.length <= Math.min(source, target)) return values;
            // Omitted values must be filled in when others follow them.
            while (values.length <= Math.max(source, target))
              values.push(defaults[values.length + functions.ownParametersCount] ?? '');
            moveItem(values, source, target);
            return values;
          })
        : text,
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
