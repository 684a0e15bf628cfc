/*
 * Decides whether a variable may be dropped on another one, and prepares the change. `planMove`
 * resolves both ids, turns down what can't work, and sorts the rest by the kinds of parent on both
 * sides. Nothing is changed until the returned function is called, so a null can be used to refuse
 * a drop while dragging goes on. Between two parents, the variable is inserted in the new place
 * first and then removed from the old one, so it is still there when it is read.
 */
import type { VariablesContainer } from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';
import {
  getParentVariable,
  getVariableContextFromNodeId,
  isArray,
  isInheritedNodeId,
  type VariableContext,
  type VariableNodeId,
} from './nodeIds';

/** By what holds the dragged variable, then by what holds the target. */
const movementTypes = {
  top: { top: 'InsideTopLevel', structure: 'TopLevelToStructure', array: 'TopLevelToArray' },
  structure: {
    top: 'StructureToTopLevel',
    structure: 'FromStructureToAnotherStructure',
    array: 'FromStructureToArray',
  },
  array: { top: 'ArrayToTopLevel', structure: 'FromArrayToStructure', array: 'FromArrayToAnotherArray' },
} as const;

/**
 * Only matters for moves within the top level and into or within arrays.
 */
export type DropPosition = 'before' | 'after';

function getMovementTypeWithinVariablesContainer(dragged: VariableContext, target: VariableContext) {
  const [from, to] = [getParentVariable(dragged), getParentVariable(target)];
  // Two top-level variables both have no parent, so they pass this test by and are found in the
  // table as `InsideTopLevel`.
  if (from && from === to) return isArray(from) ? 'InsideSameArray' : 'InsideSameStructure';
  const kindOf = (parent: typeof from) => (!parent ? 'top' : isArray(parent) ? 'array' : 'structure');
  return movementTypes[kindOf(from)][kindOf(to)];
}

/** Returns the function that carries a drop out, or null when the drop is refused. */
export function planMove(
  container: VariablesContainer,
  draggedId: VariableNodeId,
  targetId: VariableNodeId,
  isListLocked: boolean,
): ((position: DropPosition) => void) | null {
  if (isInheritedNodeId(draggedId) || isInheritedNodeId(targetId)) return null;
  const dragged = getVariableContextFromNodeId(draggedId, container);
  const target = getVariableContextFromNodeId(targetId, container);
  const { variable, name } = dragged;
  if (!variable || name === null || !target.variable) return null;
  // A collection can't be dropped into itself, at any depth.
  if (target.lineage.some((ancestor) => ancestor.variable === variable)) return null;
  // The objects of a group only show an array that they all have.
  if (variable.isMixedInside() && target.lineage.some((ancestor) => isArray(ancestor.variable))) return null;
  const [source, destination] = [getParentVariable(dragged), getParentVariable(target)];
  // In a locked list, both need a parent, so that nothing enters, leaves or reorders the top
  // level.
  if (isListLocked && !(source && destination)) return null;

  // Positions are read now, not at the drop, so the returned function has to run before the
  // variables change.
  const from = (source?.children ?? container.variables).indexOf(variable);
  const to = (destination?.children ?? container.variables).indexOf(target.variable);
  const offset = (position: DropPosition) => (position === 'after' ? 1 : 0);
  // Taking the variable out shifts those behind it. Moving 0 onto 3 gives 2 for before and 3 for
  // after; moving 3 onto 0 gives 0 and 1.
  const reordered = (position: DropPosition) => (to > from ? to - 1 : to) + offset(position);

  switch (getMovementTypeWithinVariablesContainer(dragged, target)) {
    case 'InsideTopLevel':
      return (position) => container.move(from, reordered(position));
    case 'InsideSameArray':
      return (position) => source?.moveChildInArray(from, reordered(position));
    case 'FromArrayToAnotherArray':
      return (position) => {
        destination?.insertAtIndex(variable, to + offset(position));
        source?.removeAtIndex(from);
      };
    case 'TopLevelToStructure':
    case 'FromStructureToAnotherStructure':
      return () => {
        // If the name is taken in the new structure, the variable gets another one, while the
        // removal below still goes by the old name.
        destination?.insertChild(
          generateUniqueName(name, (other) => destination.hasChild(other), 'CopyOf'),
          variable,
        );
        if (source) source.removeChild(name);
        else container.remove(name);
      };
    case 'StructureToTopLevel':
      return () => {
        // Children may have names that the top level doesn't allow, so the name is made safe
        // before it is made unique.
        const newName = generateUniqueName(
          vn.Project.getSafeName(name),
          (other) => container.has(other),
          'CopyOf',
        );
        container.insert(newName, variable, to);
        source?.removeChild(name);
      };
    // Refuses moves within one structure, and those that would turn a named variable into an array
    // element or the reverse.
    default:
      return null;
  }
}
