/** A variable, at any depth, is named by the path of names and array positions that leads to it. */
import type { Variable, VariablesContainer } from '@core/library';
import { getStringLiteralContent, toStringLiteral } from '@editor/project/stringLiterals';

export type VariableNodeId = string;

export const separator = '$.$';
/** Starts the ids of an object's variables in the list of one of its instances. */
export const inheritedPrefix = '$!';

export const isInheritedNodeId = (nodeId: VariableNodeId): boolean => nodeId.startsWith(inheritedPrefix);
export const isNestedNodeId = (nodeId: VariableNodeId): boolean => nodeId.includes(separator);
export const getChildNodeId = (parentId: VariableNodeId, name: string | number): VariableNodeId =>
  `${parentId}${separator}${name}`;

export interface VariableContext {
  /** Null when the id leads to no variable. */
  variable: Variable | null;
  /** For an element of an array, its position. */
  name: string | null;
  depth: number;
  /** From the top-level variable down to the direct parent. */
  lineage: { nodeId: VariableNodeId; name: string; variable: Variable }[];
}

export const getParentVariable = ({ lineage }: VariableContext): Variable | undefined =>
  lineage.at(-1)?.variable;

export const isArray = (variable: Variable | null | undefined): boolean =>
  variable?.type === vn.Variable.Array;

const findChild = (parent: Variable, name: string): Variable | undefined =>
  isArray(parent)
    ? parent.children[Number.parseInt(name, 10)]
    : parent.children.find((child) => child.name === name);

/** For an inherited id, pass the inherited container. */
export function getVariableContextFromNodeId(
  nodeId: VariableNodeId,
  container: VariablesContainer,
): VariableContext {
  const lineage: VariableContext['lineage'] = [];
  if (!container.isAlive) return { variable: null, name: null, depth: 0, lineage };
  const [first = '', ...rest] = nodeId.split(separator);
  let [id, name] = [first, isInheritedNodeId(first) ? first.slice(inheritedPrefix.length) : first];
  let variable = container.find(name);
  if (!variable) return { variable: null, name, depth: 0, lineage };
  for (const childName of rest) {
    lineage.push({ nodeId: id, name, variable });
    variable = findChild(variable, childName);
    if (!variable) return { variable: null, name: null, depth: lineage.length, lineage };
    [id, name] = [getChildNodeId(id, childName), childName];
  }
  return { variable, name, depth: lineage.length, lineage };
}

/** `Name`, `.Name` or `["My name"]`. */
const writtenStep = /\.?([^.[]+)|\[("(?:[^"\\]|\\.)*")\]/gy;

/** For a name as it is written in expressions. Other values in brackets are only known while the game runs. */
export const getNodeIdFromVariableName = (name: string): VariableNodeId =>
  Array.from(
    name.matchAll(writtenStep),
    ([, plain, quoted]) => plain ?? getStringLiteralContent(quoted),
  ).join(separator);

const getPath = ({ lineage, name }: VariableContext) => [...lineage.map((ancestor) => ancestor.name), name];

export const getNodeIdFromVariableContext = (context: VariableContext): VariableNodeId | null =>
  context.name === null ? null : getPath(context).join(separator);

/** As it is written in expressions, but with array positions behind a dot. */
export function getVariableNameFromNodeId(nodeId: VariableNodeId, container: VariablesContainer): string {
  const context = getVariableContextFromNodeId(nodeId, container);
  const [root = '', ...steps] = getPath(context).filter((name) => name !== null);
  const isPlain = (name: string, depth: number) =>
    vn.Project.isNameSafe(name) || isArray(context.lineage[depth]?.variable);
  return steps.reduce(
    (path, name, depth) => path + (isPlain(name, depth) ? `.${name}` : `[${toStringLiteral(name)}]`),
    root,
  );
}

export function updateNodeIdsAfterRename(
  nodeIds: readonly VariableNodeId[],
  oldId: VariableNodeId,
  newName: string,
): VariableNodeId[] {
  const newId = [...oldId.split(separator).slice(0, -1), newName].join(separator);
  return nodeIds.map((id) =>
    id === oldId || id.startsWith(oldId + separator) ? newId + id.slice(oldId.length) : id,
  );
}
