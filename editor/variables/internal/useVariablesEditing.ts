/*
 * Keeps the selection, the pending focus request and the clipboard state of a variables list, and
 * turns what its controls ask for into edits. Edits go through change, which takes a snapshot,
 * records the edit and then lets the host update whatever uses the variables. Undo and redo go
 * through travel, which also mends names that were taken in the meantime. The variables are
 * mutable objects outside React's state, so renders come from edit revisions and forced updates. A
 * helper follows the counter variable of a loop through all of this.
 */
import type { Variable } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { canRedoEdit, canUndoEdit, edit, isDrafted, redoEdit, undoEdit } from '@editor/project/edits/edit';
import { useHistory } from '@editor/project/edits/useHistory';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import type { VariableTypeName } from '@editor/project/variables';
import { Clipboard } from '@foundation/Clipboard';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useStableCallbacks } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { type RefObject, useMemo, useState } from 'react';
import { type DropPosition, planMove } from '../tree/moveVariable';
import {
  getChildNodeId,
  getNodeIdFromVariableContext,
  getNodeIdFromVariableName,
  getParentVariable,
  getVariableContextFromNodeId,
  isInheritedNodeId,
  isNestedNodeId,
  updateNodeIdsAfterRename,
  type VariableNodeId,
} from '../tree/nodeIds';
import type { VariablesListProps } from './VariablesListProps';
import * as operations from './variableOperations';

/** Scrolls to a row, and focuses one of its fields. */
export interface FocusRequest {
  nodeId: VariableNodeId;
  field?: 'name' | 'value';
}

const historySize = 50;

/**
 * A name that leads nowhere falls back to the last node found on the way, such as a for a.b when a
 * has no b. Without any match the result is null, and the list opens without a selection.
 */
function findInitialNodeId({ initiallySelectedVariableName: name, variablesContainer }: VariablesListProps) {
  if (!name) return null;
  const context = getVariableContextFromNodeId(getNodeIdFromVariableName(name), variablesContainer);
  return context.variable ? getNodeIdFromVariableContext(context) : (context.lineage.at(-1)?.nodeId ?? null);
}

/** The selection of a variables list, and what its controls do. The actions keep their identity. */
export function useVariablesEditing(props: VariablesListProps, area: RefObject<HTMLElement | null>) {
  const { variablesContainer: container, editTarget, projectScopedContainersAccessor: accessor } = props;
  const variables: operations.EditedVariables = {
    container,
    inheritedContainer: props.inheritedVariablesContainer ?? null,
    isListLocked: !!props.isListLocked,
  };
  const ownTarget: EditTarget<'variables'> = {
    kind: 'variables',
    place: editTarget?.place ?? accessor.getScope(),
    variables: container,
  };
  // An editTarget of another kind, such as an object, leaves the list its own history. The later
  // comparisons with ownTarget go by identity, which works because both come from the same render.
  const historyTarget =
    editTarget?.kind === 'instances' || editTarget?.kind === 'events' ? editTarget : ownTarget;
  useHistory(historyTarget, historySize);
  // Edits made elsewhere must render the list too, since the values and the state of undo and redo
  // are read during render.
  useEditRevision(['variables', 'objects', historyTarget.kind]);
  const forceUpdate = useForceUpdate();

  // Worked out on the first render only: another initial name given later doesn't move the
  // selection.
  const [initialNodeId] = useState(() => findInitialNodeId(props));
  const [selection, setSelection] = useState<operations.Selection>(initialNodeId ? [initialNodeId] : []);
  const [focusRequest, setFocusRequest] = useState<FocusRequest | null>(
    initialNodeId ? { nodeId: initialNodeId, field: 'name' } : null,
  );
  const loopCounter = useLoopCounter(props);
  const { showAlert } = useAlertDialogs();
  // Reading the system's clipboard blocks the page, so it isn't done on each render.
  const [hasClipboardContent, setHasClipboardContent] = useState(false);

  // The selection must be set through here, or the host wouldn't hear of it. The initial selection
  // isn't reported.
  function select(nodeIds: operations.Selection) {
    setSelection(nodeIds);
    props.onSelectedVariableChange?.(nodeIds);
  }

  function reveal(nodeId: VariableNodeId | undefined, field?: FocusRequest['field']) {
    // A change that was turned down gives undefined, and then the selection stays as it is.
    if (nodeId === undefined) return;
    select([nodeId]);
    setFocusRequest({ nodeId, field });
  }

  /** Renames are recognized by identifiers. Only a change adds them: looking must leave the project as it is. */
  function takeSnapshot() {
    // Without the callback nobody compares the variables, so neither the snapshot nor the
    // identifiers are needed.
    if (!props.onVariablesUpdated) return null;
    container.ensurePersistentUuids();
    const snapshot = new vn.SerializerElement();
    container.serializeTo(snapshot);
    return snapshot;
  }

  /**
   * Events follow the edits of a panel at once, and wouldn't follow when a dialog in another window took these back on
   * Cancel.
   */
  function isLeftToDialog(): boolean {
    // Without the callback nothing follows the list's changes, so such a list is never turned
    // down.
    if (!props.onVariablesUpdated || !isDrafted(container)) return false;
    void showAlert({
      title: msg('These variables are being edited'),
      message: msg('Apply or cancel the changes in the open dialog first.'),
    });
    return true;
  }

  /** Returns undefined when it can't be done now. */
  function change<Result>(
    run: () => Result,
    mergeKey?: string,
    snapshot = takeSnapshot(),
  ): Result | undefined {
    // A snapshot that isn't passed is taken as the default of the parameter, and so before
    // anything runs. A null that is passed stays null, as defaults replace only undefined.
    if (isLeftToDialog()) return undefined;
    const runAndIdentify = () => {
      const result = run();
      // Variables that were just created need identifiers as well, so that their next rename is
      // recognized.
      if (snapshot) container.ensurePersistentUuids();
      return result;
    };
    // The host comes last, because it compares the snapshot with the variables as they are after
    // the edit.
    const changeVariables = () => {
      const result = edit(ownTarget, runAndIdentify, { mergeKey });
      loopCounter.report();
      if (snapshot) props.onVariablesUpdated?.(snapshot);
      return result;
    };
    // The outer edit encloses the list's own edit and the host's update, so all of it belongs to
    // the edit of the editTarget.
    return editTarget
      ? edit(editTarget, changeVariables, { changed: props.changed, mergeKey })
      : changeVariables();
  }

  /** Whether a top-level variable can't get the name because of what is outside of the list. */
  const isReserved = (name: string, newName: string): boolean =>
    !props.areObjectVariables &&
    (accessor.get().getObjectsContainersList().hasObjectOrGroupNamed(newName) ||
      vn.WholeProjectRefactorer.isVariableNameTaken(
        accessor.getScope().project,
        container,
        name,
        newName,
        props.formerVariables,
      ));

  /** Something else may have got the name since that undo or redo gives back to a variable. */
  function keepNamesUnique(presentNames: ReadonlyMap<Variable, string>) {
    // For a variable that was Storm and becomes Wind by an undo, Storm is put back first and then
    // renamed to Wind, or to Wind2 if Wind has been taken.
    for (const variable of container.variables) {
      const { name } = variable;
      // A variable that the step created anew has no present name, so it keeps the one it came
      // with.
      const presentName = presentNames.get(variable) ?? name;
      // Events still use the present one.
      if (presentName === name || !container.rename(name, presentName)) continue;
      // The present name counts as free because the variable itself holds it at this point. One
      // called Wind2 that can't become Wind thus stays Wind2 and doesn't move on to another
      // number.
      const isTaken = (other: string) =>
        other !== presentName && (container.has(other) || isReserved(presentName, other));
      container.rename(presentName, generateUniqueName(name, isTaken));
    }
  }

  function travel(step: typeof undoEdit) {
    if (isLeftToDialog()) return;
    const snapshot = takeSnapshot();
    // Read before the step, and keyed by the variable because the step may change its name.
    const names = new Map(container.variables.map((variable) => [variable, variable.name]));
    // In the list's own history, names are mended within the step. The empty change then runs only
    // for what surrounds it: the host compares the earlier snapshot with the restored variables,
    // and the loop counter is reported. If the step reports that it did nothing, this is skipped.
    if (historyTarget !== ownTarget) step(historyTarget);
    else if (step(ownTarget, () => keepNamesUnique(names))) change(() => {}, undefined, snapshot);
    // The selected identifiers may belong to variables that no longer exist.
    select([]);
  }

  function copy() {
    if (selection.length === 0) return;
    Clipboard.set(operations.clipboardKind, operations.serializeSelection(variables, selection));
    setHasClipboardContent(true);
  }

  /** The pressed button goes away or is disabled, and would take the list's shortcuts with it. */
  const keepFocus = () => area.current?.focus({ preventScroll: true });

  function deleteSelection() {
    if (!operations.canDelete(variables, selection)) return;
    keepFocus();
    change(() => operations.removeVariables(variables, selection));
    select([]);
  }

  const resolve = (nodeId: VariableNodeId) => operations.resolve(variables, nodeId);

  const actions = useStableCallbacks({
    copy,
    deleteSelection,
    undo: () => travel(undoEdit),
    redo: () => travel(redoEdit),
    checkClipboard: () => setHasClipboardContent(Clipboard.has(operations.clipboardKind)),
    clearFocusRequest: () => setFocusRequest(null),
    // The check on the length spares the host a call when there is nothing to clear.
    clearSelection: () => selection.length > 0 && select([]),
    selectRow(nodeId: VariableNodeId, isToggling: boolean) {
      // With a and b selected, a plain click on a keeps both, toggling a leaves b, and a plain
      // click on c leaves c alone.
      if (!selection.includes(nodeId)) select(isToggling ? [...selection, nodeId] : [nodeId]);
      else if (isToggling) select(selection.filter((id) => id !== nodeId));
    },
    cut() {
      // Checked before copying, so that a selection that can't be deleted doesn't replace the
      // content of the clipboard.
      if (!operations.canDelete(variables, selection)) return;
      copy();
      deleteSelection();
    },
    paste() {
      const content = Clipboard.get(operations.clipboardKind);
      if (!content || !operations.canPasteAt(variables, selection)) return;
      const pastedIds = change(() => operations.pasteVariables(variables, selection, content));
      if (!pastedIds) return;
      select(pastedIds);
      // A request without a field only scrolls to the row and leaves the focus where it is.
      if (pastedIds[0]) setFocusRequest({ nodeId: pastedIds[0] });
    },
    addVariable() {
      if (!variables.isListLocked)
        reveal(
          change(() => operations.addVariable(variables, selection)),
          'name',
        );
    },
    addChild(nodeId: VariableNodeId) {
      const { variable } = resolve(nodeId);
      if (!variable) return;
      const name = change(() => operations.addChild(variable));
      // Compared with undefined because an index of 0 is a valid result.
      if (name === undefined) return;
      // A string is the name of a structure's new child, which the user may want to replace at
      // once. Otherwise it is an index, so the value gets the focus.
      reveal(getChildNodeId(nodeId, name), typeof name === 'string' ? 'name' : 'value');
    },
    remove(nodeId: VariableNodeId) {
      keepFocus();
      change(() => operations.removeVariables(variables, [nodeId]));
      select(selection.filter((id) => id !== nodeId));
    },
    toggleFolded(nodeId: VariableNodeId) {
      const { variable } = resolve(nodeId);
      // Folding goes past change: it is no step of the history and the host isn't told. Nothing
      // else would cause a render, so one is forced.
      variable?.setFolded(!variable.isFolded());
      forceUpdate();
    },
    rename(nodeId: VariableNodeId, text: string) {
      const context = resolve(nodeId);
      const { variable, name } = context;
      if (!variable || name === null || text === name) return;
      const newName = operations.getValidName(variables, context, text, (other) => isReserved(name, other));
      if (newName === name) return;
      const parent = getParentVariable(context);
      // The merge key uses ptr because the node's identifier changes with each rename, and
      // successive renames of one variable could then not merge.
      change(
        () => (parent ? parent.renameChild(name, newName) : container.rename(name, newName)),
        `name of ${variable.ptr}`,
      );
      // If the old identifier still leads to this variable, the rename was turned down and the
      // selection holds. Otherwise the selected identifiers are updated to the new name.
      if (resolve(nodeId).variable !== variable) select(updateNodeIdsAfterRename(selection, nodeId, newName));
    },
    changeType(typeName: VariableTypeName, nodeId: VariableNodeId) {
      const { variable } = resolve(nodeId);
      if (variable) change(() => operations.changeType(variable, typeName));
    },
    /** Setting an inherited variable overrides it. */
    setValue(nodeId: VariableNodeId, text: string) {
      const { variable } = resolve(nodeId);
      const isInherited = isInheritedNodeId(nodeId);
      const value = variable && operations.readNewValue(variable, text);
      // A null means that the text gives no value to set. Parts of an inherited collection can't
      // be set on their own: the whole variable has to be overridden first.
      if (!variable || value === null || (isInherited && isNestedNodeId(nodeId))) return;
      // Called within the change, so that creating the override and setting its value are one
      // edit. The override goes to the front of the container.
      const getOwn = () => (isInherited ? container.insert(variable.name, variable, 0) : variable);
      // Each switch of a boolean stays a step of its own. For an inherited variable the key is its
      // name, which is also the identifier of the override, so typing on can merge with the edit
      // that created it.
      const mergeKey =
        typeof value === 'boolean' ? undefined : `value of ${isInherited ? variable.name : nodeId}`;
      change(() => operations.setValue(getOwn(), value), mergeKey);
      // The row now stands for the override, whose identifier is the plain name, so the selection
      // moves there.
      if (isInherited) reveal(variable.name);
    },
    overrideCollection(nodeId: VariableNodeId) {
      const { variable } = resolve(nodeId);
      if (!variable || container.has(variable.name)) return;
      change(() => container.insert(variable.name, variable, container.count()));
      reveal(variable.name);
    },
    canMove: (draggedId: VariableNodeId, targetId: VariableNodeId) =>
      planMove(container, draggedId, targetId, variables.isListLocked) !== null,
    move(draggedId: VariableNodeId, targetId: VariableNodeId, position: DropPosition) {
      // Planned anew on the drop instead of relying on an earlier canMove. The plan is null if the
      // move isn't possible, and otherwise a function that takes the position.
      const move = planMove(container, draggedId, targetId, variables.isListLocked);
      if (!move) return;
      change(() => move(position));
      // Identifiers of nested variables include their parent, so a move can make them wrong. At
      // the top level they are plain names, which a move leaves valid.
      if (isNestedNodeId(draggedId) || isNestedNodeId(targetId)) select([]);
    },
  });

  return {
    variables,
    actions,
    selection,
    focusRequest,
    loopCounter: loopCounter.get(),
    hasOwnHistory: historyTarget === ownTarget,
    canUndo: canUndoEdit(historyTarget),
    canRedo: canRedoEdit(historyTarget),
    canDelete: operations.canDelete(variables, selection),
    canPaste: hasClipboardContent && operations.canPasteAt(variables, selection),
  };
}

export type VariablesEditing = ReturnType<typeof useVariablesEditing>;
export type VariablesActions = VariablesEditing['actions'];

/** Follows the counter of a loop by identity, and tells the host when an edit or an undo has renamed or removed it. */
function useLoopCounter(props: VariablesListProps) {
  const { variablesContainer: container, loopIndexVariableName = '' } = props;
  // A mutable record instead of state, since changing it needs no render. When the host passes
  // another name, it is made anew, so a name that came from the host isn't reported back to it.
  const counter = useMemo(
    () => ({
      name: loopIndexVariableName,
      variable: container.find(loopIndexVariableName),
      reportedName: loopIndexVariableName,
    }),
    [container, loopIndexVariableName],
  );
  function get() {
    // Undoing its removal creates it anew.
    if (counter.name && !counter.variable?.isAlive) counter.variable = container.find(counter.name);
    return counter.variable;
  }
  return {
    get,
    report() {
      const name = get()?.name ?? '';
      // Reports run after each change, so the host is called only if the name differs from the one
      // it knows.
      if (name === counter.reportedName) return;
      counter.reportedName = name;
      // After a removal the last name is kept while the host gets the removal. If an undo brings
      // the variable back while this record lives, get finds it by that name, and it is reported
      // like a rename.
      counter.name = name || counter.name;
      if (name) props.onRenameLoopIndexVariable?.(name);
      else props.onRemoveLoopIndexVariable?.();
    },
  };
}
