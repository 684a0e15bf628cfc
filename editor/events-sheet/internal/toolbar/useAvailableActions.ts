/*
 * Answers which actions the sheet allows at the moment, as plain booleans derived from its
 * selection and its edit history.
 */
import { canRedoEdit, canUndoEdit } from '@editor/project/edits/edit';
import {
  selectionHasAnything,
  selectionHasExecutableEvent,
  selectionLastEventWithSubEvents,
  selectionLastEventWithVariables,
} from '../model/selection';
import { useSheet, useSheetState } from '../model/useSheet';

/** Flag by flag, so that the toolbar only renders when one of them changes. */
export function useAvailableActions() {
  // Undo and redo are asked of the sheet's edit target, so their selectors ignore the state. The
  // double negations turn an event that was found into true, which keeps a different event from
  // counting as a change.
  const sheet = useSheet();
  return {
    canAddSubEvent: useSheetState(({ selection }) => !!selectionLastEventWithSubEvents(selection)),
    canAddLocalVariable: useSheetState(({ selection }) => !!selectionLastEventWithVariables(selection)),
    canToggleEventDisabled: useSheetState(({ selection }) => selectionHasExecutableEvent(selection)),
    canToggleInstructionInverted: useSheetState(({ selection }) => selection.selectedInstructions.length > 0),
    hasSelection: useSheetState(({ selection }) => selectionHasAnything(selection)),
    canUndo: useSheetState(() => canUndoEdit(sheet.editTarget)),
    canRedo: useSheetState(() => canRedoEdit(sheet.editTarget)),
  };
}
