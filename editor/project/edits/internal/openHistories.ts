/** The histories of the lists that editors show, or have shown. Editors of the same list share one. */

import type { EventsBasedObjectVariant, Layout, Project, vnObject } from '@core/library';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { getObjectByName } from '../../objects/getObjectByName';
import {
  type EditPlace,
  type EditTarget,
  getUndoableContainer,
  isNamedVariant,
  type UndoableTarget,
} from '../EditTarget';
import {
  canRedo,
  canUndo,
  extendLastStep,
  getHistoryInitialState,
  type History,
  type HistoryAction,
  mapSnapshots,
  type StepCompanion,
  saveToHistory,
} from '../History';
import type { ReturningInstances } from '../ReturningInstances';
import type { UndoableContainer } from './itemAccess';
import { areSameSnapshots, makeFilter, renameInInstances, type Snapshot, takeSnapshot } from './snapshots';

type StepOptions = HistoryAction & { mergeKey?: string | object };

interface OpenHistory {
  readonly container: UndoableContainer;
  target: UndoableTarget;
  history: History;
  /** None while nothing shows the list: a tab is closed or popped out, a panel folded. Its steps wait. */
  users: number;
  /** What the next step needs to know to be merged into the last one. */
  lastStep?: { history: History; mergeKey: string | object; time: number };
  /** The last edit of a gesture that goes on: nothing has recorded it yet. */
  unfinished?: { options: StepOptions; changed?: ReadonlySet<object> };
}

const histories = new Map<object | undefined, OpenHistory>();

export const findHistory = (subject: object | undefined): OpenHistory | undefined => histories.get(subject);

/** How many histories wait for their editor to open again. Each keeps a copy of its list. */
const maxUnusedHistories = 20;

function forgetOldestHistories(): void {
  const unused = [...histories.values()].filter(({ users }) => users === 0);
  for (const { container } of unused.slice(0, -maxUnusedHistories)) histories.delete(container);
}

function releaseHistory(open: OpenHistory): void {
  const { container, unfinished } = open;
  if (--open.users > 0 || histories.get(container) !== open) return;
  histories.delete(container);
  if (!container.isAlive) return;
  if (unfinished) recordStep(open, unfinished.options, unfinished.changed);
  // Inserted anew, it is the last one to be forgotten.
  if (canUndo(open.history) || canRedo(open.history)) histories.set(container, open);
  forgetOldestHistories();
}

/** An editor shows the list: returns the function to call when it no longer does. */
export function retainHistory(target: UndoableTarget, historyMaxSize: number): () => void {
  const container = getUndoableContainer(target);
  let open = histories.get(container);
  if (!open?.users) {
    // Former steps can be undone if the list is as they left it, and an external layout still belongs to the same scene.
    const isCurrent =
      !!open &&
      (target.kind !== 'instances' || getHolder(open.target.place) === getHolder(target.place)) &&
      saveToHistory(open.history, container) === open.history;
    const history =
      open && isCurrent
        ? { ...open.history, maxSize: historyMaxSize }
        : getHistoryInitialState(container, { historyMaxSize });
    open = { target, container, history, users: 0 };
    histories.set(container, open);
  }
  const retained = open;
  retained.users++;
  return () => releaseHistory(retained);
}

/** Tools also change lists that no editor shows yet: their steps wait for the one that will. */
export function keepStepsForEditor(target: EditTarget): void {
  if (target.kind !== 'events' && target.kind !== 'instances') return;
  // Comparing a long list after each change would only slow the command down.
  if (EditorWindow.isHidden()) return;
  const container = getUndoableContainer(target);
  if (histories.has(container)) return;
  const history = getHistoryInitialState(container, { historyMaxSize: 100 });
  histories.set(container, { target, container, history, users: 0 });
  forgetOldestHistories();
}

/** Items in the clipboard. Like undo steps, they follow what is renamed. */
interface CopiedItems {
  target: UndoableTarget;
  snapshot: Snapshot;
}
let copiedItems: CopiedItems | undefined;

/** From now on, these copied items follow renames, and the ones copied before no longer do. */
export function followCopiedItems(copied: CopiedItems): void {
  copiedItems = copied;
}

/** A closed project is freed once nothing references it. */
export function dropHistories(project: Project): void {
  if (copiedItems?.target.place.project === project) copiedItems = undefined;
  for (const [container, { target }] of histories)
    if (target.place.project === project) histories.delete(container);
}

const mergeWindowMs = 1000;

export function recordStep(
  open: OpenHistory,
  { mergeKey, ...action }: StepOptions,
  changed?: ReadonlySet<object>,
): void {
  const { history, lastStep } = open;
  open.unfinished = undefined;
  const recorded = saveToHistory(history, open.container, action, changed);
  if (recorded === history) return;
  // From the first step on, variables keep their identifiers when something else loads them anew.
  if (open.target.kind === 'variables') open.target.variables.ensurePersistentUuids();
  const time = Date.now();
  const isMerged =
    lastStep?.history === history &&
    lastStep.mergeKey === mergeKey &&
    (typeof mergeKey === 'object' || time - lastStep.time < mergeWindowMs);
  open.history = isMerged ? extendLastStep(history, recorded.currentValue) : recorded;
  // Merging can make a step disappear. The next edit must not be merged into the one before it.
  const isGone = open.history.previousActions.length < history.previousActions.length;
  open.lastStep = mergeKey === undefined || isGone ? undefined : { history: open.history, mergeKey, time };
}

/**
 * Records the changes of unfinished gestures as steps before a refactoring starts, which would otherwise seem to have
 * made them. In a list that the refactoring edits itself, they become part of its own step.
 */
export function recordUnfinishedSteps(isBeingEdited: (list: object) => boolean): void {
  for (const open of histories.values()) {
    const { container, unfinished } = open;
    if (unfinished && container.isAlive && !isBeingEdited(container))
      recordStep(open, unfinished.options, unfinished.changed);
  }
}

/** Forgets all steps of a list. */
export function clearHistory(subject: object): void {
  const open = histories.get(subject);
  if (open?.container.isAlive)
    open.history = getHistoryInitialState(open.container, { historyMaxSize: open.history.maxSize });
}

function clearHistoryIfChanged({ history, container }: OpenHistory): void {
  if (saveToHistory(history, container) !== history) clearHistory(container);
}

const getSnapshots = ({ currentValue, previousActions, futureActions }: History): Snapshot[] => [
  currentValue,
  ...previousActions.map(({ valueBeforeChange }) => valueBeforeChange),
  ...futureActions.map(({ valueAfterChange }) => valueAfterChange),
];

const getCompanions = ({ previousActions, futureActions }: History): StepCompanion[] =>
  [...previousActions, ...futureActions].flatMap(({ companions = [] }) => companions);

export const getAllCompanions = (): StepCompanion[] =>
  [...histories.values()].flatMap(({ history }) => getCompanions(history));

const getReturningInstances = (): ReturningInstances[] =>
  getAllCompanions().flatMap(({ returningInstances: returning }) =>
    returning?.target.instances.isAlive ? [returning] : [],
  );

/** All that undo, redo and a paste may put into the lists. */
export const getSteps = (): { target: UndoableTarget; snapshots: Snapshot[] }[] =>
  [
    ...[...histories.values()].map(({ target, history }) => ({ target, snapshots: getSnapshots(history) })),
    ...getReturningInstances().map(({ target, snapshot }) => ({ target, snapshots: [snapshot] })),
    ...(copiedItems ? [{ target: copiedItems.target, snapshots: [copiedItems.snapshot] }] : []),
  ].filter(({ target }) => getUndoableContainer(target).isAlive);

interface Renamed {
  oldName: string;
  newName: string;
}
export interface RenamedLayer extends Renamed {
  /** What was added to the Z orders of its instances, when they have joined those of another layer. */
  zOrderShift?: number;
}
export interface RenamedObject extends Renamed {
  global: boolean;
}

/** The scene or the variant that has the objects and layers of a place. */
const getHolder = ({ layout, eventsBasedObject, eventsBasedObjectVariant: variant }: EditPlace) =>
  variant ?? eventsBasedObject?.getDefaultVariant() ?? layout;

/** The steps of scenes follow what gets another name, so that they can still be undone. */
function renameInHistories(
  field: 'name' | 'layer',
  renamed: RenamedLayer,
  isMeantIn: (place: EditPlace) => boolean,
): void {
  for (const { target, snapshots } of getSteps())
    if (target.kind === 'instances' && isMeantIn(target.place)) renameInInstances(snapshots, field, renamed);
}

export function renameObjectInHistories(place: EditPlace, renamed: RenamedObject): void {
  const { project, eventsBasedObject } = place;
  renameInHistories('name', renamed, (other) => {
    // All variants have the same children.
    if (other.eventsBasedObject) return other.eventsBasedObject === eventsBasedObject;
    if (!renamed.global) return !!other.layout && other.layout === place.layout;
    // A scene's own object hides the global one of the same name.
    const isHidden = other.layout?.isAlive && other.layout.getObjects().hasObjectNamed(renamed.oldName);
    return other.project === project && !isHidden;
  });
}

export const renameLayerInHistories = (place: EditPlace, renamed: RenamedLayer): void =>
  renameInHistories('layer', renamed, (other) => getHolder(other) === getHolder(place));

/**
 * Records what was done to a list of variables from elsewhere. Named variants only follow the default one: there, no step
 * may take that back.
 */
function recordVariablesFromElsewhere(open: OpenHistory, options: StepOptions): void {
  const { container, history, target } = open;
  const currentValue = takeSnapshot(container, history.currentValue);
  if (currentValue === history.currentValue) return;
  // Loading an object creates its variables anew.
  if (areSameSnapshots(currentValue, history.currentValue)) open.history = { ...history, currentValue };
  else if (isNamedVariant(target.place)) clearHistory(container);
  else recordStep(open, options);
}

/**
 * Records what an edit of an object has done to its variables, which panels show as a list with undo steps of its own. Without
 * an object, the variables of all objects are compared.
 */
export function recordObjectVariables(
  object: vnObject | undefined,
  isBeingEdited: (variables: object) => boolean,
): void {
  for (const open of histories.values()) {
    const { container, target, unfinished } = open;
    if (target.kind !== 'variables' || !container.isAlive || unfinished || isBeingEdited(container)) continue;
    if (!object || object.getVariables() === container || isNamedVariant(target.place))
      recordVariablesFromElsewhere(open, {});
  }
}

/** Returns the function that leaves out the instances whose object or layer was deleted. */
function makeDeletionFilter(
  { place, instances }: EditTarget<'instances'>,
  holder: Layout | EventsBasedObjectVariant,
  returningObjects: readonly string[] = [],
): (snapshot: Snapshot) => Snapshot {
  const globalObjects = place.eventsBasedObject ? null : place.project.getObjects();
  const [objects, layers] = [new Map<unknown, boolean>(), new Map<unknown, boolean>()];
  // What present instances name is kept, also where an object has always been missing.
  for (const { objectName, layer } of instances.instances) {
    objects.set(objectName, true);
    layers.set(layer, true);
  }
  for (const name of returningObjects) objects.set(name, true);
  const isIn = (names: Map<unknown, boolean>, name: unknown, find: (name: string) => boolean): boolean => {
    const isFound = names.get(name) ?? find(String(name));
    names.set(name, isFound);
    return isFound;
  };
  return makeFilter(
    ({ name, layer }) =>
      isIn(objects, name, (each) => !!getObjectByName(globalObjects, holder.getObjects(), each)) &&
      isIn(layers, layer, (each) => holder.getLayers().hasLayerNamed(each)),
  );
}

/** Undo brings back no instance whose object or layer was deleted. */
function dropDeletedInstances(open: OpenHistory): void {
  const { history, target } = open;
  const holder = target.kind === 'instances' && getHolder(target.place);
  if (!holder) return;
  const returning = getCompanions(history).flatMap(({ returningObjects = [] }) => returningObjects);
  const filter = makeDeletionFilter(target, holder, returning);
  if (getSnapshots(history).some((snapshot) => filter(snapshot) !== snapshot))
    open.history = mapSnapshots(history, filter);
}

/** A merge key: what refactorings do to a list of variables is one step, until the list itself is edited again. */
const changesFromElsewhere = {};

/**
 * After a refactoring, the steps of a list that it rewrote would bring back names that no longer exist. Those of variables
 * go on: variables refer to nothing, and what refers to them follows an undo.
 */
export function clearRewrittenHistories(): void {
  for (const open of histories.values()) {
    const { container, target, users } = open;
    const holder = target.kind === 'instances' ? getHolder(target.place) : null;
    // The scene of an external layout can be deleted before it.
    const isGone = !container.isAlive || holder?.isAlive === false;
    if (isGone && users === 0) histories.delete(container);
    if (isGone) continue;
    dropDeletedInstances(open);
    if (target.kind === 'variables' && (canUndo(open.history) || canRedo(open.history)))
      recordVariablesFromElsewhere(open, { mergeKey: changesFromElsewhere });
    else clearHistoryIfChanged(open);
  }
  for (const returning of getReturningInstances()) {
    const { target, snapshot } = returning;
    const holder = getHolder(target.place);
    if (holder?.isAlive) returning.snapshot = makeDeletionFilter(target, holder)(snapshot);
  }
}
