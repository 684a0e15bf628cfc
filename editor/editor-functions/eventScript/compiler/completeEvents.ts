/** The compiler's first pass: mends what has only one possible meaning, and plans what the project lacks. */
import type {
  BaseEvent,
  Instruction,
  InstructionMetadata,
  ParameterMetadata,
  ProjectScopedContainers,
} from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { familyOf, resourceKindOf } from '@core/tables/valueTypes';
import { variableInstructions } from '@core/tables/variableInstructions';
import { isBehaviorCapability } from '@editor/objects/behaviors/enumerateBehaviorsMetadata';
import { getIteratorTypes, getRootVariableName } from '@editor/project/variables';
import { findClosestName } from '@foundation/text/findClosestName';
import { getParameterWords } from '../../docs/signatures';
import type { PlannedAdditions, VariableTypeName } from './PlannedAdditions';

/** The object that a parameter is about. */
export const getObjectNameFor = (instruction: Instruction, metadata: InstructionMetadata, index: number) =>
  instruction.parameters[vn.ParameterMetadataTools.getObjectParameterIndexFor(metadata.parameters, index)] ??
  '';

const wordSpellings: Record<string, string[]> = {
  '==': ['='],
  '+=': ['+'],
  '-=': ['-'],
  '*=': ['*'],
  '/=': ['/'],
  true: ['yes', 'True'],
  yes: ['yes', 'True'],
  false: ['no', 'False'],
  no: ['no', 'False'],
};

/** Names and words are written bare, but quotes or another spelling leave no doubt about what is meant. */
function normalizeArgument(text: string, parameter: ParameterMetadata): string {
  const type = parameter.getType();
  const family = familyOf(type);
  const bare = /^"([^"]*)"$/.exec(text)?.[1] ?? text;
  const words = getParameterWords(parameter);
  if (!words) return family === 'number' || family === 'string' ? text : bare;
  const lowerCase = bare.toLowerCase();
  const spellings = Object.hasOwn(wordSpellings, lowerCase) ? wordSpellings[lowerCase]! : [];
  return words.find((word) => word.toLowerCase() === lowerCase || spellings.includes(word)) ?? text;
}

/** The type of the variable that a path starts with. */
function inferRootType(
  instruction: Instruction,
  { valueType }: ParameterMetadata,
  path: string,
): VariableTypeName {
  const accessor = /[.[]\s*"?/.exec(path)?.[0].replace(/\s/g, '');
  if (accessor) return accessor === '[' ? 'array' : 'structure';
  const { type } = instruction;
  if (/^Add\w+ToObjectVariable$|^Add\w+ToVariable$|^RemoveIndex/.test(type)) return 'array';
  if (type === 'ReadStringFromStorage') return 'string';
  const row = variableInstructions.find((each: readonly string[]) => each.includes(type));
  if (row) return (['number', 'string', 'boolean'] as const)[row.findIndex((each) => each === type)]!;
  return valueType.extraInfo === 'collection' || /Child|JSON|Clear/.test(type) ? 'structure' : 'number';
}

/**
 * As in `Hero.Health` or `Scene.Score`, where only `Health` or `Score` is asked for: the rest of the path. A variable
 * of an object may be called like another one.
 */
export function findPathWithoutOwner(path: string, { objects }: ProjectScopedContainers): string | undefined {
  const [, owner = '', rest] = /^([^.[]+)\.(.+)$/s.exec(path) ?? [];
  return owner === 'Scene' || owner === 'Global' || objects.hasObjectOrGroupNamed(owner) ? rest : undefined;
}

interface Place {
  containers: ProjectScopedContainers;
  additions: PlannedAdditions;
}

function planVariable(
  instruction: Instruction,
  parameter: ParameterMetadata,
  path: string,
  objectName: string,
  isCondition: boolean,
  { containers, additions }: Place,
): void {
  const { objects, variables } = containers;
  const name = getRootVariableName(path);
  const isOfObject = parameter.getType() === 'objectvar';
  const declaring = isOfObject ? objects.variablesContainersOf(objectName) : variables.containers;
  const isDeclarable = isOfObject
    ? additions.canChangeObject(objectName) && !objects.hasObjectOrGroupWithVariableNamed(objectName, name)
    : !variables.has(name) && !objects.hasObjectOrGroupNamed(name);
  if (!isDeclarable || !vn.Project.isNameSafe(name) || findPathWithoutOwner(path, containers)) return;

  const others = declaring.flatMap((container) => container.variables.map((variable) => variable.name));
  const similar = name.length > 2 && !others.includes(name) ? findClosestName(name, others) : undefined;
  // Left undeclared, a likely typo is reported with its suggestion. An action that sets a new variable may mean it.
  if (similar && (isCondition || similar.toLowerCase() === name.toLowerCase())) return;
  const remark = similar ? `; check that you didn't mean ${similar}` : '';
  const type = inferRootType(instruction, parameter, path);
  if (isOfObject) additions.declareObjectVariable(objectName, name, type, remark);
  else
    additions.declareVariable(name, type, parameter.getType() === 'globalvar' ? 'global' : 'scene', remark);
}

/** Returns the name of the behavior: an empty one is filled in, and one that is the type. */
function planBehavior(
  written: string,
  type: string,
  objectName: string,
  { containers, additions }: Place,
): string {
  const name = written === type ? '' : written;
  const [fitting] = containers.objects.getBehaviorNamesInObjectOrGroup(objectName, type, true).items;
  if (fitting !== undefined) return name || fitting;
  const platform = vn.JsPlatform.get();
  const behavior = vn.MetadataProvider.getBehaviorMetadata(platform, type);
  if (vn.MetadataProvider.isBadBehaviorMetadata(behavior) || isBehaviorCapability(behavior)) return name;

  const newName = name || behavior.defaultName;
  const canHaveIt = containers.objects.findObjects(objectName).every(
    (object) =>
      (!behavior.objectType || behavior.objectType === object.type) &&
      // Members of a group that have it already must have it by that name.
      object.behaviors.every((each) => (each.name === newName) === (each.type === type)),
  );
  if (!canHaveIt || !vn.Project.isNameSafe(newName) || !additions.canChangeObject(objectName)) return name;
  additions.addBehavior(objectName, newName, behavior);
  return newName;
}

export function completeInstruction(
  instruction: Instruction,
  metadata: InstructionMetadata,
  isCondition: boolean,
  place: Place,
): void {
  metadata.parameters.parameters.forEach((parameter, index) => {
    if (parameter.codeOnly) return;
    let text = normalizeArgument(instruction.parameters[index] ?? '', parameter);
    const { type, extraInfo } = parameter.valueType;
    const objectName = getObjectNameFor(instruction, metadata, index);
    if (type === 'behavior') text = planBehavior(text, extraInfo, objectName, place);
    else if (familyOf(type) === 'variable')
      planVariable(instruction, parameter, text, objectName, isCondition, place);
    else if (familyOf(type) === 'resource' && text) place.additions.addResource(text, resourceKindOf(type));
    instruction.setParameter(index, text);
  });
}

/** The value and the key of `for each child` become local variables, unless they are declared. */
export function declareIterators(event: BaseEvent, { variables }: ProjectScopedContainers): void {
  if (event.type !== eventTypes.forEachChildVariable) return;
  const { iterableVariable, valueIteratorVariable, keyIteratorVariable } =
    vn.asForEachChildVariableEvent(event);
  const types = getIteratorTypes(iterableVariable.text, variables);
  const locals = event.getVariables();
  for (const [{ text: name }, type] of [
    [valueIteratorVariable, types.value],
    [keyIteratorVariable, types.key],
  ] as const)
    if (vn.Project.isNameSafe(name) && !variables.has(name) && !locals.has(name))
      locals.insertNew(name, locals.count()).castTo(vn.Variable.typeAsString(type));
}
