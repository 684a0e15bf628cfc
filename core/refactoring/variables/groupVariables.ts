import type { ObjectGroup } from '../../model/objects/ObjectGroup';
import type { ObjectsContainer } from '../../model/objects/ObjectsContainer';
import type { vnObject } from '../../model/objects/vnObject';
import { Variable } from '../../model/variables/Variable';
import { VariablesContainer } from '../../model/variables/VariablesContainer';
import { ObjectsContainersList } from '../../scopes/ObjectsContainersList';

/** The variables that all objects of a group have, in a container that the caller owns. */
export function mergeVariableContainers(
  objects: ObjectsContainersList,
  { objectNames }: ObjectGroup,
): VariablesContainer {
  const merged = new VariablesContainer(VariablesContainer.Object);
  const members = objectNames.flatMap((name) => objects.findObject(name) ?? []);
  merged.variables.push(...mergeLists(members.map(({ variables }) => variables.variables)));
  return merged;
}

function mergeLists([first = [], ...others]: (readonly Variable[])[]): Variable[] {
  return first.flatMap((variable) => {
    const same = others.flatMap((list) => list.find(({ name }) => name === variable.name) ?? []);
    return same.length === others.length ? [merge([variable, ...same])] : [];
  });
}

/** What differs between the variables is marked as mixed. */
function merge(variables: readonly [Variable, ...Variable[]]): Variable {
  const [first, ...others] = variables;
  const merged = first.clone();
  if (others.some(({ type }) => type !== first.type)) {
    merged.clearChildren();
    return Object.assign(merged, { type: Variable.MixedTypes, value: '', isMixed: true });
  }
  if (first.type === Variable.Structure) {
    merged.clearChildren();
    merged.children.push(...mergeLists(variables.map(({ children }) => children)));
  } else if (others.some((other) => !hasSameValue(first, other))) {
    merged.clearChildren();
    merged.isMixed = true;
  }
  return merged;
}

function hasSameValue(one: Variable, other: Variable): boolean {
  return (
    one.value === other.value &&
    one.children.length === other.children.length &&
    one.children.every((child, index) => {
      const same = other.children[index];
      return (
        same !== undefined &&
        child.name === same.name &&
        child.type === same.type &&
        hasSameValue(child, same)
      );
    })
  );
}

export function fillMissingGroupVariablesToObject(
  { variables }: vnObject,
  groupVariables: VariablesContainer,
): void {
  for (const variable of groupVariables.variables)
    if (!variables.has(variable.name)) variables.variables.push(copyAsOwn(variable));
}

/** An independent copy of a variable, with a value of its own. */
export const copyAsOwn = (variable: Variable): Variable => variable.clone().resetPersistentUuid().settle();

/** Gives every object of a group all variables that any of them has. */
export function fillAnyVariableBetweenObjects(
  globalObjects: ObjectsContainer,
  objects: ObjectsContainer,
  { objectNames }: ObjectGroup,
): void {
  const list = ObjectsContainersList.makeNewObjectsContainersListForContainers(globalObjects, objects);
  const members = objectNames.flatMap((name) => list.findObject(name) ?? []);
  for (const member of members)
    for (const other of members) fillMissingGroupVariablesToObject(other, member.variables);
}
