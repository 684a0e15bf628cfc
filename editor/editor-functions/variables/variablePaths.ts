/** Reads and writes variables by a path such as `myVar[1].prop`. A wrong path or value throws before anything changes. */
import type { Variable, VariablesContainer } from '@core/library';

export type VariablePathStep = { type: 'property'; value: string } | { type: 'index'; value: string };
type SimpleTypeName = 'String' | 'Number' | 'Boolean';

/** How many items an index may append to an array. */
const maxAppendedItems = 1000;

function parseVariablePath(path: string): VariablePathStep[] {
  return [...path.matchAll(/\[([^\]]*)(\]?)|[^.[]+/g)].flatMap(([name, index, end]): VariablePathStep[] => {
    if (index === undefined) return name.trim() ? [{ type: 'property', value: name.trim() }] : [];
    if (!end)
      throw new Error(
        'Improperly formatted array index. Please check the variable path - it should be formatted like this: `myVar[1].prop`, `myVar`, `myVar.prop`, etc...',
      );
    const value = index.trim();
    if (!/^[+-]?\d+$/.test(value))
      throw new Error(`Content of the index is invalid ("${value}") - it should be a number.`);
    return [{ type: 'index', value }];
  });
}

function splitPath(path: string): { name: string; steps: VariablePathStep[] } {
  const [first, ...steps] = parseVariablePath(path);
  if (!first) throw new Error('Invalid variable path');
  if (first.type !== 'property') throw new Error('Variable path must start with a property name');
  return { name: first.value, steps };
}

const indexOf = ({ value }: VariablePathStep) => Number.parseInt(value, 10);

function findChild(parent: Variable | undefined, step: VariablePathStep): Variable | undefined {
  if (step.type === 'index')
    return parent?.type === vn.Variable.Array ? parent.children[indexOf(step)] : undefined;
  return parent?.type === vn.Variable.Structure
    ? parent.children.find(({ name }) => name === step.value)
    : undefined;
}

export function findVariableAtPath(path: string, container: VariablesContainer): Variable | null {
  const { name, steps } = splitPath(path);
  return steps.reduce(findChild, container.find(name)) ?? null;
}

export function removeVariableAtPath(path: string, container: VariablesContainer): { removed: boolean } {
  const { name, steps } = splitPath(path);
  const last = steps.pop();
  const variable = steps.reduce(findChild, container.find(name));
  if (!variable || (last && !findChild(variable, last))) return { removed: false };
  if (!last) container.remove(name);
  else if (last.type === 'index') variable.removeAtIndex(indexOf(last));
  else variable.removeChild(last.value);
  return { removed: true };
}

/** Children that stay are not made anew: instances and variants have values of their own for them. */
function setVariableJsonValue(value: unknown, variable: Variable): void {
  if (typeof value === 'number') variable.setValue(value);
  else if (typeof value === 'boolean') variable.setBool(value);
  else if (typeof value !== 'object' || value === null) variable.setString(String(value));
  else {
    const { children } = variable;
    variable.castTo(Array.isArray(value) ? 'array' : 'structure');
    const items = Object.entries(value);
    for (const [index, [name, item]] of items.entries()) {
      const child = Array.isArray(value) ? (children[index] ?? variable.pushNew()) : variable.getChild(name);
      setVariableJsonValue(item, child);
      if (child !== children[index]) variable.moveChildInArray(children.indexOf(child), index);
    }
    while (children.length > items.length) variable.removeAtIndex(children.length - 1);
  }
}

const getForcedType = (forcedType: string | null | undefined) =>
  (['String', 'Number', 'Boolean'] as const).find((type) => type.toLowerCase() === forcedType?.toLowerCase());

/** Project files can't hold an infinite number. */
const isNumberText = (value: string) => value.trim() !== '' && Number.isFinite(Number(value));

/** Such as the tiles of a level. A number would only keep the first 16 digits. */
const isTooLongForNumber = (value: string) =>
  /^\s*[+-]?\d+\s*$/.test(value) && !Number.isSafeInteger(Number(value));

function inferVariableType(forcedType: string | null | undefined, value: string): SimpleTypeName {
  if (getForcedType(forcedType)) return getForcedType(forcedType)!;
  if (/^(true|false)$/i.test(value)) return 'Boolean';
  return isNumberText(value) && !isTooLongForNumber(value) ? 'Number' : 'String';
}

function parseCollection(text: string): object | null {
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' ? value : null;
  } catch {
    return null;
  }
}

const hasInfiniteNumber = (value: unknown): boolean =>
  typeof value === 'number'
    ? !Number.isFinite(value)
    : typeof value === 'object' && Object.values(value ?? {}).some(hasInfiniteNumber);

/** A project with much deeper ones can't be saved any more. */
const maxDepth = 100;

const isDeeperThan = (levels: number, value: unknown): boolean =>
  levels < 0 ||
  (typeof value === 'object' && Object.values(value ?? {}).some((child) => isDeeperThan(levels - 1, child)));

/** Those of a former array are only its indexes. */
const hasNamedFields = ({ type, children }: Variable) =>
  type === vn.Variable.Structure && children.some(({ name }, index) => name !== String(index));

function checkSteps(path: string, root: Variable | undefined, steps: VariablePathStep[]): void {
  let variable = root;
  for (const step of steps) {
    const count = variable?.getChildrenCount() ?? 0;
    // An array would lose the names.
    if (step.type === 'index' && variable && hasNamedFields(variable))
      throw new Error(
        `Variable path "${path}" has the index ${step.value} for a structure. Use a field's name, such as ".${variable.children[0]?.name}".`,
      );
    if (step.type === 'index' && (indexOf(step) < 0 || indexOf(step) >= count + maxAppendedItems))
      throw new Error(
        `Index ${step.value} of variable path "${path}" is out of range: the array has ${count} item(s). Use an index from 0 to ${count + maxAppendedItems - 1}.`,
      );
    variable = findChild(variable, step);
  }
}

/** Throws if `setVariableAtPath` would. */
export function checkVariableAtPath(
  path: string,
  forcedType: string | null | undefined,
  container: VariablesContainer,
  value: string,
  inherited?: VariablesContainer,
): void {
  const { name, steps } = splitPath(path);
  if (!container.has(name) && !vn.Project.isNameSafe(name))
    throw new Error(`Events can't use a variable of this name. Call it "${vn.Project.getSafeName(name)}".`);
  if (getForcedType(forcedType) === 'Number' && !isNumberText(value))
    throw new Error(
      `Value "${value}" is not a valid number for variable path "${path}". Use a numeric value, or set \`variable_type\` to "string".`,
    );
  const collection = getForcedType(forcedType) ? null : parseCollection(value);
  if (isDeeperThan(maxDepth - steps.length, collection))
    throw new Error(`A variable can't have more than ${maxDepth} levels of children.`);
  if (hasInfiniteNumber(collection))
    throw new Error(`The value for variable path "${path}" holds a number that is too large.`);
  checkSteps(path, container.find(name) ?? inherited?.find(name), steps);
}

/**
 * Creates what is missing along the path, and converts what is of another type.
 *
 * @param inherited the variables of the object, for an instance: setting a part of one needs a copy of the whole, as
 * games don't merge them
 */
export function setVariableAtPath(
  path: string,
  forcedType: string | null | undefined,
  container: VariablesContainer,
  value: string,
  inherited?: VariablesContainer,
): {
  variable: Variable;
  variableType: SimpleTypeName | 'Array' | 'Structure';
  addedNewVariable: boolean;
  /** An array with items has become a structure. */
  convertedArray: boolean;
} {
  checkVariableAtPath(path, forcedType, container, value, inherited);
  const { name, steps } = splitPath(path);
  const collection = getForcedType(forcedType) ? null : parseCollection(value);
  const type = inferVariableType(forcedType, value);

  let addedNewVariable = !container.has(name);
  const whole = steps.length > 0 ? inherited?.find(name) : undefined;
  let variable =
    container.find(name) ?? (whole ? container.insert(name, whole, 0) : container.insertNew(name, 0));
  let convertedArray = false;
  for (const step of steps) {
    convertedArray ||=
      step.type === 'property' && variable.type === vn.Variable.Array && variable.getChildrenCount() > 0;
    variable.castTo(step.type === 'index' ? 'array' : 'structure');
    addedNewVariable ||= !findChild(variable, step);
    if (step.type === 'property') variable = variable.getChild(step.value);
    else {
      while (variable.getChildrenCount() <= indexOf(step)) variable.pushNew();
      variable = variable.getAtIndex(indexOf(step));
    }
  }

  if (collection) {
    setVariableJsonValue(collection, variable);
    const variableType = Array.isArray(collection) ? 'Array' : 'Structure';
    return { variable, variableType, addedNewVariable, convertedArray };
  }
  if (type === 'Number') variable.setValue(Number(value));
  else if (type === 'Boolean') variable.setBool(value.toLowerCase() === 'true');
  else variable.setString(value);
  return { variable, variableType: type, addedNewVariable, convertedArray };
}
