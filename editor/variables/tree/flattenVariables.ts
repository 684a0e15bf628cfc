/*
 * Turns the nested variables of a list, own and inherited, into the flat rows of a tree, and finds
 * the ids that match a search. The two steps are joined by ids: `searchVariables` returns those of
 * the matches, and `getFlattenedVariables` takes them to decide which rows to keep. Both have to
 * build ids in the same way, with positions for array elements and the prefix for inherited
 * variables, or matches would find no row. Null instead of a list of ids means that no search is
 * on, while an empty list shows nothing.
 */
import type { Variable, VariablesContainer } from '@core/library';
import { makeTextFinder } from '@core/tables/textSearch';
import { getChildNodeId, inheritedPrefix, isArray, separator, type VariableNodeId } from './nodeIds';

/** One row of the tree. */
export interface FlattenedVariable {
  nodeId: VariableNodeId;
  /**
   * For an element of an array, its position as text.
   */
  name: string;
  /** Among its siblings. */
  index: number;
  depth: number;
  variable: Variable;
  parentVariable: Variable | undefined;
  isInherited: boolean;
  type: number;
  isCollection: boolean;
  /**
   * False for anything but a structure or an array.
   */
  isExpanded: boolean;
}

/** The ids of the variable and of its descendants that match. */
function getNodeIdsMatchingSearch(
  variable: Variable,
  name: string,
  nodeId: VariableNodeId,
  isFoundIn: (text: string) => boolean,
  matches: VariableNodeId[] = [],
): VariableNodeId[] {
  const { type, value, children } = variable;
  // Variables of mixed types are passed over along with all they contain.
  if (type === vn.Variable.MixedTypes) return matches;
  const contains = (text: string) => text !== '' && isFoundIn(text);
  // The values of booleans aren't searched, only their names.
  if (contains(name) || (type !== vn.Variable.Boolean && contains(String(value)))) matches.push(nodeId);
  children.forEach((child, index) => {
    const childId = getChildNodeId(nodeId, isArray(variable) ? index : child.name);
    getNodeIdsMatchingSearch(child, child.name, childId, isFoundIn, matches);
  });
  return matches;
}

export function searchVariables(
  container: VariablesContainer,
  inheritedContainer: VariablesContainer | null,
  text: string,
): VariableNodeId[] {
  const isFoundIn = makeTextFinder(text);
  const matches: VariableNodeId[] = [];
  for (const variable of container.variables)
    getNodeIdsMatchingSearch(variable, variable.name, variable.name, isFoundIn, matches);
  // Overridden variables are searched too, but their ids do no harm: no row is made for them
  // later.
  for (const variable of inheritedContainer?.variables ?? [])
    getNodeIdsMatchingSearch(variable, variable.name, inheritedPrefix + variable.name, isFoundIn, matches);
  return matches;
}

/**
 * Cuts each id at every separator: `Bag$.$Keys$.$0` gives `Bag` and `Bag$.$Keys`, but not the id
 * itself.
 */
function getAncestorIds(nodeIds: readonly VariableNodeId[]): Set<VariableNodeId> {
  const ancestors = new Set<VariableNodeId>();
  for (const id of nodeIds)
    for (let end = id.indexOf(separator); end >= 0; end = id.indexOf(separator, end + separator.length))
      ancestors.add(id.slice(0, end));
  return ancestors;
}

/**
 * The inherited variables that aren't overridden come first. With `matchingIds`, only matches are listed, with their
 * ancestors and descendants. A search unfolds nothing.
 */
export function getFlattenedVariables(
  container: VariablesContainer,
  inheritedContainer: VariablesContainer | null,
  matchingIds: readonly VariableNodeId[] | null,
): FlattenedVariable[] {
  const matches = new Set(matchingIds);
  const ancestors = getAncestorIds(matchingIds ?? []);
  const rows: FlattenedVariable[] = [];

  function add(
    variable: Variable,
    index: number,
    isInherited: boolean,
    showsAll: boolean,
    parent?: FlattenedVariable,
  ) {
    const name = isArray(parent?.variable) ? String(index) : variable.name;
    const nodeId = parent ? getChildNodeId(parent.nodeId, name) : isInherited ? inheritedPrefix + name : name;
    // A match passes this on to its children, so all its descendants are shown. A mere ancestor
    // passes false, and its other children are left out.
    const isMatch = showsAll || matches.has(nodeId);
    if (!isMatch && !ancestors.has(nodeId)) return;
    const { type } = variable;
    const isCollection = type === vn.Variable.Structure || type === vn.Variable.Array;
    const isExpanded = isCollection && !variable.folded;
    const depth = parent ? parent.depth + 1 : 0;
    const row = {
      nodeId,
      name,
      index,
      depth,
      variable,
      parentVariable: parent?.variable,
      isInherited,
      type,
      isCollection,
      isExpanded,
    };
    // The row goes in before those of its children, which puts each parent directly above them.
    rows.push(row);
    if (isExpanded)
      for (const [position, child] of variable.children.entries())
        add(child, position, isInherited, isMatch, row);
  }

  inheritedContainer?.variables.forEach((variable, index) => {
    // The index stays the position in the inherited container, even when overridden variables
    // before it are skipped.
    if (!container.has(variable.name)) add(variable, index, true, !matchingIds);
  });
  container.variables.forEach((variable, index) => {
    add(variable, index, false, !matchingIds);
  });
  return rows;
}
