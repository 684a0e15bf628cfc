/** The edits of a variables list, as functions on its containers. */
import type { Variable, VariablesContainer } from '@core/library';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import {
  insertChildVariableCopy,
  insertNewVariable,
  insertVariableCopyAtIndex,
  type VariableTypeName,
} from '@editor/project/variables';
import { parseFiniteNumber } from '@editor/properties/schema/fieldValues';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { reportDamagedClipboard, reportLeftOut } from '@foundation/messageBoxes';
import { SafeExtractor } from '@foundation/SafeExtractor';
import {
  getChildNodeId,
  getParentVariable,
  getVariableContextFromNodeId,
  inheritedPrefix,
  isArray,
  isInheritedNodeId,
  isNestedNodeId,
  separator,
  type VariableContext,
  type VariableNodeId,
} from '../tree/nodeIds';

export interface EditedVariables {
  container: VariablesContainer;
  inheritedContainer: VariablesContainer | null;
  /** Top-level variables only get new values. */
  isListLocked: boolean;
}

export type Selection = readonly VariableNodeId[];

/**
 * An inherited id is looked up in the inherited container. Without one, the lookup falls back to
 * the own container, where `$!Score` is found as `Score` because the prefix is cut off.
 */
export const resolve = (
  { container, inheritedContainer }: EditedVariables,
  nodeId: VariableNodeId,
): VariableContext =>
  getVariableContextFromNodeId(nodeId, (isInheritedNodeId(nodeId) && inheritedContainer) || container);

/**
 * One inherited id is enough to refuse the whole selection, and an empty selection is refused too.
 * In a locked list, every id has to be nested.
 */
export const canDelete = ({ isListLocked }: EditedVariables, selection: Selection): boolean =>
  selection.length > 0 &&
  selection.every((id) => !isInheritedNodeId(id) && (!isListLocked || isNestedNodeId(id)));

/**
 * In a locked list, pasting needs a selection inside a collection, so that the new variables get a
 * parent and the top level stays as it is.
 */
export const canPasteAt = (variables: EditedVariables, selection: Selection): boolean =>
  !variables.isListLocked || canDelete(variables, selection);

/** The selected variable after which new ones go. */
function getAnchor(variables: EditedVariables, selection: Selection): VariableContext | null {
  // Only the first selected id counts. A single inherited id anywhere in the selection gives null,
  // as does an id that leads to no variable, and additions then go to the end of the top level.
  const [first] = selection;
  const context = first === undefined || selection.some(isInheritedNodeId) ? null : resolve(variables, first);
  return context?.variable ? context : null;
}

function getTopLevelIndexAfter({ container }: EditedVariables, anchor: VariableContext | null): number {
  // For a nested anchor, its top-level ancestor decides: with `Bag` at position 2, the anchor
  // `Bag$.$Keys` gives 3. Without an anchor, the index is the count, which is the end.
  const name = anchor && (anchor.lineage[0]?.name ?? anchor.name);
  return name === null ? container.count() : container.getPosition(name) + 1;
}

/** Returns its id. */
export function addVariable(variables: EditedVariables, selection: Selection): VariableNodeId {
  const index = getTopLevelIndexAfter(variables, getAnchor(variables, selection));
  return insertNewVariable(variables.container, 'Variable', null, index, variables.inheritedContainer).name;
}

/** Returns its name or position. */
export function addChild(collection: Variable): string | number {
  // Rows of a folded collection's children aren't listed, so the new child would stay hidden.
  collection.setFolded(false);
  if (isArray(collection)) {
    collection.pushNew();
    return collection.getChildrenCount() - 1;
  }
  const name = generateUniqueName('ChildVariable', (other) => collection.hasChild(other));
  // The result is dropped: the call is made to create the child under its unique name.
  collection.getChild(name);
  return name;
}

/** The name that a variable gets when the user types a text. `isReserved` tells names that top-level ones can't have. */
export function getValidName(
  { container }: EditedVariables,
  context: VariableContext,
  text: string,
  isReserved: (name: string) => boolean,
): string {
  // The loop below is needed for texts such as `$$.$.$`, which one pass turns into `$.$` and a
  // second into an empty text.
  let name = text.replace(inheritedPrefix, '');
  // Removing one separator can bring another one about.
  while (name.includes(separator)) name = name.replaceAll(separator, '');
  const parent = getParentVariable(context);
  // The variable's own name counts as free, so confirming it unchanged adds no number. Children
  // are compared with their siblings only, top-level names also with the reserved ones.
  const isTaken = (other: string) =>
    other !== context.name && (parent ? parent.hasChild(other) : container.has(other) || isReserved(other));
  // The separator that follows in its children's ids would be found two characters early.
  return generateUniqueName(
    parent ? name.replace(/(\$\.)+$/, '') || 'Unnamed' : vn.Project.getSafeName(name),
    isTaken,
  );
}

export function changeType(variable: Variable, typeName: VariableTypeName): void {
  // Has to be read before the cast, which changes it. Between numbers and strings, the old value
  // is replaced by an empty text or 0; other conversions keep what `castTo` leaves.
  const formerType = variable.getType();
  variable.castTo(typeName);
  if (formerType === vn.Variable.Number && typeName === 'string') variable.setString('');
  if (formerType === vn.Variable.String && typeName === 'number') variable.setValue(0);
}

/** The value that a typed text gives the variable. Null when it keeps its own: the text is the same, or no number. */
export function readNewValue(variable: Variable, text: string): string | number | boolean | null {
  const type = variable.getType();
  if (!vn.Variable.isPrimitive(type)) {
    console.error(`Cannot set variable with type ${type} - are you sure it's a primitive type?`);
    return null;
  }
  // For a boolean, every text other than `true` means false.
  const value =
    type === vn.Variable.Number
      ? parseFiniteNumber(text)
      : type === vn.Variable.Boolean
        ? text === 'true'
        : text;
  // Mixed values offer no single value to compare with, so only an empty text leaves them alone.
  // Otherwise typing `3` for a number that is 3 gives null.
  return (variable.hasMixedValues() ? text === '' : value === variable.value) ? null : value;
}

export function setValue(variable: Variable, value: string | number | boolean): void {
  if (typeof value === 'string') variable.setString(value);
  else if (typeof value === 'number') variable.setValue(value);
  else variable.setBool(value);
}

export function removeVariables(variables: EditedVariables, nodeIds: Selection): void {
  // All are resolved first: each removal shifts the positions in its array.
  for (const context of nodeIds.map((id) => resolve(variables, id))) {
    const { variable } = context;
    const parent = getParentVariable(context);
    // A variable can be selected together with its parent; once the parent is removed, it may be
    // gone already.
    if (!variable?.isAlive) continue;
    // The position is looked up at the time of removal. With elements 0 and 1 selected, the second
    // one is at 0 when its turn comes.
    if (parent) parent.removeAtIndex(parent.children.indexOf(variable));
    else variables.container.remove(variable.name);
  }
}

export const clipboardKind = 'Variables';

export const serializeSelection = (variables: EditedVariables, selection: Selection) =>
  selection.flatMap((nodeId) => {
    const context = resolve(variables, nodeId);
    if (!context.variable) return [];
    // Tells `pasteVariables` whether `nameOrIndex` is a real name or just the position of an array
    // element.
    const hasName = !isArray(getParentVariable(context));
    return [
      { nameOrIndex: context.name, serializedVariable: serializeToJSObject(context.variable), hasName },
    ];
  });

/**
 * Named variables go to structures and the top level, elements to arrays. Returns the ids of what was pasted; users are
 * told once if others are damaged, or don't fit.
 */
export function pasteVariables(
  variables: EditedVariables,
  selection: Selection,
  content: unknown,
): VariableNodeId[] {
  const { container, inheritedContainer, isListLocked } = variables;
  const anchor = getAnchor(variables, selection);
  // The structure or array that holds the anchor, and so receives the copies. Undefined when they
  // go to the top level.
  const parent = anchor?.lineage.at(-1);
  const pastedIds: VariableNodeId[] = [];
  const pasteOne = (record: unknown) => {
    const name = SafeExtractor.extractStringProperty(record, 'nameOrIndex');
    const serialized = SafeExtractor.extractObjectProperty(record, 'serializedVariable');
    const hasName = SafeExtractor.extractBooleanProperty(record, 'hasName');
    if (!name || !serialized) throw new Error('A variable has no name or no content.');
    // A top-level target has no parent and so counts as taking names, like a structure.
    if (hasName !== !isArray(parent?.variable)) return void leftOut.push(name);

    if (parent && hasName)
      pastedIds.push(
        getChildNodeId(parent.nodeId, insertChildVariableCopy(parent.variable, name, serialized)),
      );
    else if (parent) {
      const index = Number(anchor?.name) + 1;
      insertVariableCopyAtIndex(parent.variable, serialized, index);
      // Copies that are already in take up one position each: three elements pasted after position
      // 1 occupy 2, 3 and 4, and these are the ids returned.
      pastedIds.push(getChildNodeId(parent.nodeId, index + pastedIds.length));
    } else if (!isListLocked) {
      // Worked out anew for each record, since without an anchor it is the count, which grows with
      // each paste.
      const index = getTopLevelIndexAfter(variables, anchor);
      pastedIds.push(
        insertNewVariable(container, vn.Project.getSafeName(name), serialized, index, inheritedContainer)
          .name,
      );
    } else leftOut.push(name);
  };
  const errors: unknown[] = [];
  const leftOut: string[] = [];
  // Each record is tried on its own, so a damaged one doesn't keep the others from being pasted.
  // Content that isn't an array pastes nothing.
  for (const record of SafeExtractor.extractArray(content) ?? [])
    try {
      pasteOne(record);
    } catch (error) {
      errors.push(error);
    }
  if (errors.length > 0) reportDamagedClipboard(errors[0]);
  reportLeftOut(leftOut);
  return pastedIds;
}
