/** The undo history of a list of instances, events or variables, as an immutable record. Editors use it through `edit`. */
import type { Project } from '@core/library';
import type { FormerItem } from './formerItems';
import type { UndoableContainer } from './internal/itemAccess';
import { areSameSnapshots, restoreSnapshot, type Snapshot, takeSnapshot } from './internal/snapshots';
import type { ReturningInstances } from './ReturningInstances';

export type HistoryActionType = 'ADD' | 'EDIT' | 'DELETE';

export interface HistoryAction<Context = unknown> {
  readonly type?: HistoryActionType;
  /** Carried along for the editor, for example to restore its selection. */
  readonly changeContext?: Context;
  /** What else the step has changed, and is undone and redone right after it. */
  readonly companions?: readonly StepCompanion[];
}

export interface StepCompanion {
  /** The names of objects that undo or redo will bring back. Until then, steps may hold instances of them. */
  readonly returningObjects?: readonly string[];
  readonly returningInstances?: ReturningInstances;
  /** These objects as they will come back. */
  getFormerItems?(): readonly FormerItem[];
  undo(): void;
  redo(): void;
}

export interface History {
  /** Oldest first. */
  readonly previousActions: readonly (HistoryAction & { readonly valueBeforeChange: Snapshot })[];
  readonly currentValue: Snapshot;
  /** The last one is redone first. */
  readonly futureActions: readonly (HistoryAction & { readonly valueAfterChange: Snapshot })[];
  readonly maxSize: number;
}

export const getHistoryInitialState = (
  container: UndoableContainer,
  { historyMaxSize }: { historyMaxSize: number },
): History => ({
  previousActions: [],
  currentValue: takeSnapshot(container),
  futureActions: [],
  maxSize: historyMaxSize,
});

export const canUndo = (history: History): boolean => history.previousActions.length > 0;
export const canRedo = (history: History): boolean => history.futureActions.length > 0;

/**
 * Records a change that has been made, in the list or by companions. Returns the same history if there is none, so that no
 * undo is an empty one.
 */
export function saveToHistory(
  history: History,
  container: UndoableContainer,
  { type, changeContext, companions }: HistoryAction = {},
  changed?: ReadonlySet<object>,
): History {
  const currentValue = takeSnapshot(container, history.currentValue, changed);
  if (currentValue === history.currentValue && !companions?.length) return history;
  const action = { type, changeContext, companions, valueBeforeChange: history.currentValue };
  const previousActions = [...history.previousActions, action].slice(-history.maxSize);
  return { ...history, previousActions, currentValue, futureActions: [] };
}

/** Makes the last step end at a later state. If that is the one before the step, it is gone. */
export function extendLastStep(history: History, currentValue: Snapshot): History {
  const last = history.previousActions.at(-1);
  if (!last || last.companions?.length || !areSameSnapshots(last.valueBeforeChange, currentValue))
    return { ...history, currentValue };
  return { ...history, previousActions: history.previousActions.slice(0, -1), currentValue };
}

/** Replaces all snapshots. A step that changes nothing any more is gone. */
export function mapSnapshots(history: History, map: (snapshot: Snapshot) => Snapshot): History {
  const currentValue = map(history.currentValue);
  let state = currentValue;
  const leadsTo = (value: Snapshot, { companions }: HistoryAction): boolean => {
    const isChange = !areSameSnapshots(state, value) || !!companions?.length;
    state = value;
    return isChange;
  };
  // Both from the present state on.
  const previousActions = history.previousActions
    .map((action) => ({ ...action, valueBeforeChange: map(action.valueBeforeChange) }))
    .toReversed()
    .filter((action) => leadsTo(action.valueBeforeChange, action));
  state = currentValue;
  const futureActions = history.futureActions
    .map((action) => ({ ...action, valueAfterChange: map(action.valueAfterChange) }))
    .toReversed()
    .filter((action) => leadsTo(action.valueAfterChange, action));
  return {
    ...history,
    currentValue,
    previousActions: previousActions.toReversed(),
    futureActions: futureActions.toReversed(),
  };
}

export function undo(
  history: History,
  container: UndoableContainer,
  project?: Project,
  touched?: Set<object>,
): History {
  const last = history.previousActions.at(-1);
  if (!last) return history;
  const { valueBeforeChange, ...action } = last;
  restoreSnapshot(container, history.currentValue, valueBeforeChange, project, touched);
  return {
    ...history,
    previousActions: history.previousActions.slice(0, -1),
    currentValue: valueBeforeChange,
    futureActions: [...history.futureActions, { ...action, valueAfterChange: history.currentValue }],
  };
}

export function redo(
  history: History,
  container: UndoableContainer,
  project?: Project,
  touched?: Set<object>,
): History {
  const last = history.futureActions.at(-1);
  if (!last) return history;
  const { valueAfterChange, ...action } = last;
  restoreSnapshot(container, history.currentValue, valueAfterChange, project, touched);
  return {
    ...history,
    previousActions: [...history.previousActions, { ...action, valueBeforeChange: history.currentValue }],
    currentValue: valueAfterChange,
    futureActions: history.futureActions.slice(0, -1),
  };
}
