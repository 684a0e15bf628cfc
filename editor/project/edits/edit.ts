/**
 * The one path for every change to the open project, by the user or by a tool. It records the undo step and publishes an
 * event, from which panels refresh and the main frame marks the project as unsaved and requests hot reloads.
 */
import type { ProjectItemChange, ProjectItemReference } from '../items/ProjectItemChange';
import { type EditTarget, getEditSubject, getUndoableContainer, type UndoableTarget } from './EditTarget';
import { canRedo, canUndo, extendLastStep, type HistoryAction, redo, undo } from './History';
import { findDraft, openDrafts } from './internal/drafts';
import {
  clearHistory,
  clearRewrittenHistories,
  findHistory,
  keepStepsForEditor,
  type RenamedLayer,
  type RenamedObject,
  recordObjectVariables,
  recordStep,
  recordUnfinishedSteps,
  renameLayerInHistories,
  renameObjectInHistories,
  retainHistory,
} from './internal/openHistories';
import { takeSnapshot } from './internal/snapshots';

export { dropHistories } from './internal/openHistories';
export {
  readWithEditedInstructions,
  refactorWithList,
  refactorWithSteps,
  withEditedAndFormerContent,
} from './internal/returningContent';
export { findSuccessor } from './internal/snapshots';

export interface EditOptions extends HistoryAction {
  origin?: 'user' | 'tool';
  /**
   * The instances, events or top-level variables whose own content changes; those that are added, removed or moved need
   * no mention. Without it, the whole list is compared with the last step.
   */
  changed?: Iterable<object>;
  /** Part of a gesture: panels follow, but nothing is recorded until a last edit without this flag. */
  inProgress?: boolean;
  /**
   * Edits with the same key that follow each other closely are one step: typing in a field, dragging a number. An object
   * stands for one spell of editing, however long its pauses are.
   */
  mergeKey?: string | object;
  /** The change also rewrites events or instances elsewhere, as renames and deletions do. */
  refactors?: boolean;
  /** Undo steps follow an object that gets another name. Otherwise those of its scenes are forgotten. */
  renamedObject?: RenamedObject;
  /** The same for a layer. */
  renamedLayer?: RenamedLayer;
  /** The items that the change adds, renames or deletes: tabs, previews and running games follow. */
  items?: readonly ProjectItemChange[];
}

export interface ProjectEdit {
  readonly target: EditTarget;
  readonly origin: 'user' | 'tool' | 'undo' | 'redo';
  /** Not final: a gesture goes on, or a dialog can still be canceled. */
  readonly isDraft: boolean;
  /** The items whose content changed, when known. Others may have been added, removed (they are dead) or moved. */
  readonly changed?: ReadonlySet<object>;
  /** Any events and instances of the project may have changed with it. */
  readonly refactors?: boolean;
  readonly renamedObject?: RenamedObject;
  readonly items?: readonly ProjectItemChange[];
}

const listeners = new Set<(edit: ProjectEdit) => void>();
let editsCount = 0;

/** For whoever reads the project before it subscribes: another count later means that it was edited in between. */
export const getEditsCount = (): number => editsCount;

/** Returns the function that unsubscribes. */
export function subscribeToEdits(listener: (edit: ProjectEdit) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

type RemovalListener = (items: readonly ProjectItemReference[], target: EditTarget) => void;

const removalListeners = new Set<RemovalListener>();

/** Calls the listener before items are deleted: whatever shows them must let go of them at once. */
export function subscribeToRemovals(listener: RemovalListener): () => void {
  removalListeners.add(listener);
  return () => void removalListeners.delete(listener);
}

function announceRemovals(target: EditTarget, items: readonly ProjectItemChange[] = []): void {
  // What moves to another extension is copied there, and deleted here.
  const removed = items.flatMap(({ from, to }) =>
    from && (!to || to.extensionName !== from.extensionName) ? [from] : [],
  );
  if (removed.length > 0) for (const listener of [...removalListeners]) listener(removed, target);
}

/** Returns what to do after the edit, if anything. */
type InterruptionListener = () => (() => void) | undefined;

const interruptionListeners = new Set<InterruptionListener>();

/**
 * For gestures that change the project before they are over. The listener is called before a tool's edit or a refactoring,
 * and takes back what isn't final: it must neither be overwritten later nor become part of the other's undo step.
 */
export function subscribeToInterruptions(listener: InterruptionListener): () => void {
  interruptionListeners.add(listener);
  return () => void interruptionListeners.delete(listener);
}

function interruptGestures({ origin, refactors }: EditOptions): (() => void)[] {
  if (running.size > 0 || (origin !== 'tool' && !refactors)) return [];
  return [...interruptionListeners].flatMap((interrupt) => interrupt() ?? []);
}

function publish(event: ProjectEdit): void {
  editsCount++;
  const draft = event.origin === 'tool' ? undefined : findDraft(getEditSubject(event.target));
  draft?.onEdit(event.target);
  if (!draft) for (const open of openDrafts) open.onEditElsewhere(event.origin === 'tool');
  const published = draft ? { ...event, isDraft: true } : event;
  for (const listener of [...listeners]) {
    try {
      if (listeners.has(listener)) listener(published);
    } catch (error) {
      // One broken panel must not keep the project from being marked as unsaved.
      console.error('[edit] A listener failed:', error);
    }
  }
}

/** The subjects whose `change` is running, with what the edits nested in it have reported. */
const running = new Map<object, EditOptions[]>();

/**
 * Runs `change`, which must be synchronous, and returns its result. Without one, reports a change that has already been
 * made. Edits of the same subject inside `change` become part of this one.
 */
export function edit<Result = void>(
  target: EditTarget,
  change?: () => Result,
  options: EditOptions = {},
): Result {
  if (change) announceRemovals(target, options.items);
  const interrupted = change ? interruptGestures(options) : [];
  const subject = getEditSubject(target) ?? target;
  const outer = running.get(subject);
  if (change && !outer && options.origin === 'tool') keepStepsForEditor(target);
  if (change && options.refactors)
    recordUnfinishedSteps((container) => container === subject || running.has(container));
  const parts = outer ?? [];
  parts.push(options);
  running.set(subject, parts);
  try {
    return change?.() as Result;
  } catch (error) {
    // Whatever it changed before it failed is still a change.
    parts.push({});
    throw error;
  } finally {
    if (!outer) {
      running.delete(subject);
      commit(target, {
        ...options,
        changed: parts.every((part) => part.changed)
          ? parts.flatMap((part) => [...(part.changed ?? [])])
          : undefined,
        refactors: parts.some((part) => part.refactors),
        renamedObject: parts.find((part) => part.renamedObject)?.renamedObject,
        renamedLayer: parts.find((part) => part.renamedLayer)?.renamedLayer,
      });
    }
    for (const goOn of interrupted) goOn();
  }
}

function commit(target: EditTarget, options: EditOptions): void {
  const { origin = 'user', inProgress = false, refactors, renamedObject, renamedLayer, items } = options;
  const changed = options.changed && new Set(options.changed);
  const open = findHistory(getEditSubject(target));
  if (open && inProgress) open.unfinished = { options, changed };
  else if (open) recordStep(open, options, changed);
  // Refactorings see to all histories below.
  if (target.kind === 'objects' && !inProgress && !refactors)
    recordObjectVariables(target.object, (variables) => running.has(variables));
  if (renamedObject) renameObjectInHistories(target.place, renamedObject);
  if (renamedLayer) renameLayerInHistories(target.place, renamedLayer);
  if (refactors) clearRewrittenHistories();
  publish({
    ...{ target, origin, isDraft: inProgress, changed, refactors },
    ...{ renamedObject, items },
  });
}

/** From now on, edits of the target's list are undo steps. Returns the function that ends this. */
export const openHistory = (target: UndoableTarget, maxSize: number): (() => void) =>
  retainHistory(target, maxSize);

/** For a change elsewhere after which the steps of the target's list can't be undone any more. */
export const forgetSteps = (target: UndoableTarget): void => clearHistory(getUndoableContainer(target));

export function canUndoEdit(target: UndoableTarget): boolean {
  const open = findHistory(getUndoableContainer(target));
  return !!open && canUndo(open.history);
}

export function canRedoEdit(target: UndoableTarget): boolean {
  const open = findHistory(getUndoableContainer(target));
  return !!open && canRedo(open.history);
}

/**
 * Returns the step that was undone, if there was one. `adjust` may then change the list, where the project no longer allows
 * what it was.
 */
export const undoEdit = (target: UndoableTarget, adjust?: () => void): HistoryAction | undefined =>
  travel(target, 'undo', adjust);
export const redoEdit = (target: UndoableTarget, adjust?: () => void): HistoryAction | undefined =>
  travel(target, 'redo', adjust);

function travel(
  target: UndoableTarget,
  origin: 'undo' | 'redo',
  adjust?: () => void,
): HistoryAction | undefined {
  const open = findHistory(getUndoableContainer(target));
  const step = open?.history[origin === 'undo' ? 'previousActions' : 'futureActions'].at(-1);
  if (!open || !step) return undefined;
  const changed = new Set<object>();
  open.history = (origin === 'undo' ? undo : redo)(
    open.history,
    open.container,
    target.place.project,
    changed,
  );
  if (adjust) {
    adjust();
    open.history = extendLastStep(open.history, takeSnapshot(open.container, open.history.currentValue));
  }
  for (const companion of step.companions ?? []) companion[origin]();
  publish({ target, origin, isDraft: false, changed });
  return { type: step.type, changeContext: step.changeContext };
}

/** Whether edits of it wait for Apply or Cancel in its dialog. */
export const isDraft = (subject: object): boolean => !!findDraft(subject);

/** Whether a dialog has it open, and may still take its edits back or overwrite it. */
export const isDrafted = (subject: object): boolean =>
  isDraft(subject) || [...openDrafts].some((draft) => draft.getFollowers?.().includes(subject));

/** Whether a dialog edits the project in place, and waits for Apply or Cancel. */
export const hasOpenDrafts = (): boolean => openDrafts.size > 0;

/** Whether the project holds changes that an open dialog can still take back. */
export const hasUnappliedChanges = (): boolean => [...openDrafts].some((draft) => draft.changesCount > 0);
