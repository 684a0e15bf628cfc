import type {
  ObjectGroup,
  ObjectsContainersList,
  Variable,
  VariablesContainer,
  VariablesContainersList,
} from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { serializeToJSObject, unserializeFromJSObject } from './serialization/serialization';

/** The names of variable types in the UI code. */
export type VariableTypeName = 'string' | 'number' | 'boolean' | 'array' | 'structure';

/** What is pasted gets a name that says so. */
const copyPrefix = 'CopyOf';

/** Lends out a temporary variable deserialized from a record, with a new identifier and values of its own. */
function withVariableCopy<Result>(serializedVariable: unknown, use: (variable: Variable) => Result): Result {
  const variable = new vn.Variable();
  try {
    if (serializedVariable) {
      unserializeFromJSObject(variable, serializedVariable);
      variable.resetPersistentUuid().settle();
    }
    return use(variable);
  } finally {
    variable.delete();
  }
}

function setInitialValue(variable: Variable, typeName: VariableTypeName | undefined): void {
  if (typeName === 'number') variable.setValue(0);
  else if (typeName === 'string') variable.setString('');
  else if (typeName === 'boolean') variable.setBool(false);
}

/**
 * Inserts a variable, new or copied, under a name that is free here and in the container that is inherited from. A new one
 * is a number unless another type is wanted.
 */
export function insertNewVariable(
  container: VariablesContainer,
  name: string,
  serializedVariable: unknown,
  index: number,
  inheritedContainer: VariablesContainer | null,
  typeName?: VariableTypeName,
): { name: string; variable: Variable } {
  const isTaken = (candidate: string): boolean =>
    container.has(candidate) || !!inheritedContainer?.has(candidate);
  const newName = generateUniqueName(name, isTaken, serializedVariable ? copyPrefix : '');
  return withVariableCopy(serializedVariable, (copy) => {
    const variable = container.insert(newName, copy, index);
    setInitialValue(variable, typeName ?? (serializedVariable ? undefined : 'number'));
    return { name: newName, variable };
  });
}

export const insertVariableCopyAtIndex = (
  arrayVariable: Variable,
  serializedVariable: unknown,
  index: number,
): void => withVariableCopy(serializedVariable, (copy) => void arrayVariable.insertAtIndex(copy, index));

/** Returns the name that the copy got. */
export function insertChildVariableCopy(
  structureVariable: Variable,
  name: string,
  serializedVariable: unknown,
): string {
  const newName = generateUniqueName(name, (child) => structureVariable.hasChild(child), copyPrefix);
  withVariableCopy(serializedVariable, (copy) => void structureVariable.insertChild(newName, copy));
  return newName;
}

/** The variables that the objects of a group have in common, in a container that the caller owns. */
export function mergeVariablesContainers(
  objectsContainersList: ObjectsContainersList,
  objectGroup: ObjectGroup,
): VariablesContainer {
  const merged = vn.ObjectRefactorer.mergeVariableContainers(objectsContainersList, objectGroup);
  const container = new vn.VariablesContainer(merged.getSourceType());
  unserializeFromJSObject(container, serializeToJSObject(merged));
  return container;
}

/** Whether the variable holds others. */
export const isCollectionVariable = (variable: Variable): boolean =>
  variable.getType() !== vn.Variable.MixedTypes && !vn.Variable.isPrimitive(variable.getType());

export const hasNestedVariables = (container: VariablesContainer): boolean =>
  container.variables.some((variable) => variable.children.length > 0);

/** The types of what a loop over the children of a variable stores: the child, and its name or position. */
export function getIteratorTypes(
  iterable: string,
  variables: VariablesContainersList,
): { value: number; key: number } {
  const [root = '', ...names] = iterable.split('.');
  const collection = names.reduce<Variable | undefined>(
    (parent, name) => parent?.children.find((child) => child.name === name),
    variables.findContainer(root)?.find(root),
  );
  return {
    value: collection?.children[0]?.type ?? vn.Variable.Number,
    key: collection?.type === vn.Variable.Array ? vn.Variable.Number : vn.Variable.String,
  };
}

/** Returns what a path such as `Score.best["Anna"]` begins with. */
export const getRootVariableName = (path: string): string => path.split(/[.[]/, 1)[0]!.trim();
