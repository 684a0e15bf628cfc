import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { useLayoutEffect, useMemo } from 'react';
import { getEditSubject, getUndoableContainer, type UndoableTarget } from './EditTarget';
import { canRedoEdit, canUndoEdit, edit, redoEdit, undoEdit } from './edit';
import type { HistoryAction } from './History';
import { retainHistory } from './internal/openHistories';
import { useEditRevision } from './useProjectEdits';

/** The history of one list, as an editor hands it to its toolbar and panels. `Context` is its steps' `changeContext`. */
export interface HistoryHandler<Context = unknown> {
  /** Returns the step, if there was one. Steps of tools have no context. */
  undo(): HistoryAction<Context> | undefined;
  redo(): HistoryAction<Context> | undefined;
  canUndo(): boolean;
  canRedo(): boolean;
  /** Reports a change that has already been made: short for `edit(target)`. */
  saveToHistory(): void;
}

/** Keeps a history of the target's list while the component is mounted, and renders it again after each step. */
export function useHistory<Context = unknown>(
  target: UndoableTarget,
  maxSize: number,
): HistoryHandler<Context> {
  const container = getUndoableContainer(target);
  const latest = useLatestRef(target);
  useLayoutEffect(
    () => (container.isAlive ? retainHistory(latest.current, maxSize) : undefined),
    [container, maxSize],
  );
  useEditRevision((event) => !!event.refactors || getEditSubject(event.target) === container);
  return useMemo(
    () => ({
      undo: () => undoEdit(latest.current) as HistoryAction<Context> | undefined,
      redo: () => redoEdit(latest.current) as HistoryAction<Context> | undefined,
      canUndo: () => canUndoEdit(latest.current),
      canRedo: () => canRedoEdit(latest.current),
      saveToHistory: () => edit(latest.current),
    }),
    [latest],
  );
}
