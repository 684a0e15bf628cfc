/** Applies the changes of an event generation to a list of events. What fails is reported, and the rest goes on. */
import type { BaseEvent, EventsList, Project } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { getEventAtPath } from '@editor/project/events/getEventAtPath';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import type { GeneratedChange } from '@editor/services/generatedEvents';
import {
  comparePathLists,
  findEventPathsByAiGeneratedEventId,
  getEventAtPathList,
  getParentListAndIndex,
  parseEventPath,
} from '../eventScript/eventPaths';
import { getErrorMessage } from '../model/results';

/**
 * The order matters: `orderOperations` uses the index as a rank. At one place a later insertion
 * pushes the earlier ones down, so the result reads "after" the previous event, then "before" this
 * one, then the replacement.
 */
const insertKinds = ['replacement', 'before', 'after'] as const;

interface Operation {
  type:
    | 'delete'
    | 'insert'
    | 'insertAsSub'
    | 'replaceKeepSubEvents'
    | 'insertActionsConditionsAtEnd'
    | 'insertActionsConditionsAtStart'
    | 'replaceAllActions'
    | 'replaceAllConditions';
  /**
   * Indexes from the root list down, starting at 0. For `insert`, the last one is the position of
   * the new events and may be one past the end of the list.
   */
  path: number[];
  /**
   * They live in the lists that `applyGeneratedEventOperations` deletes at its end, so an
   * operation can't be kept for later.
   */
  events: readonly BaseEvent[];
  /**
   * Set only for `insert`. It decides the rank of the operation and reverses the order among
   * insertions at the same place.
   */
  insertKind?: (typeof insertKinds)[number];
}

/** Returns why the operation was skipped, if it was. */
type Applier = (root: EventsList, operation: Operation) => string | undefined;

const noEvents = 'skipped: no events to insert or events list is empty.';

function insertCopies(list: EventsList, events: readonly BaseEvent[], position: number): void {
  for (const [index, event] of events.entries()) list.insertEvent(event, position + index);
}

/**
 * Merges the instructions of the top-level generated events into the target, one list per label.
 * Their sub-events are not read.
 */
const copyInstructions =
  (
    labels: readonly ('conditions' | 'actions' | 'whileConditions')[],
    where: 'start' | 'end' | 'instead',
  ): Applier =>
  (root, { path, events }) => {
    const target = getEventAtPathList(root, path);
    for (const label of labels) {
      const list = target[label];
      // Not all types of events have each of these lists, for example `whileConditions`.
      if (!list) continue;
      // Clears even when there is nothing to insert, so replacing with no events empties the list.
      if (where === 'instead') list.clear();
      // Taken after the clearing. Adding the index to it keeps the instructions in their given
      // order.
      const position = where === 'end' ? list.size() : 0;
      const instructions = events.flatMap((event) => event[label]?.instructions ?? []);
      for (const [index, instruction] of instructions.entries()) list.insert(instruction, position + index);
    }
    return undefined;
  };

/**
 * Each applier looks its path up in the sheet as it is at that moment, so they rely on the order
 * from `orderOperations`. A returned text means that nothing was changed.
 */
const appliers: Record<Operation['type'], Applier> = {
  delete(root, { path }) {
    const { parentList, eventIndexInParentList } = getParentListAndIndex(root, path, 'access');
    parentList.removeEventAt(eventIndexInParentList);
    return undefined;
  },
  insert(root, { path, events }) {
    const { parentList, eventIndexInParentList } = getParentListAndIndex(root, path, 'insertion');
    if (events.length === 0) return `Insert operation for path [${path.join('.')}] ${noEvents}`;
    insertCopies(parentList, events, eventIndexInParentList);
    return undefined;
  },
  insertAsSub(root, { path, events }) {
    const parent = getEventAtPathList(root, path);
    if (!parent.canHaveSubEvents())
      return `Cannot insert sub-events: Event at path [${path.join('.')}] does not support sub-events. Skipping.`;
    if (events.length === 0) return `InsertAsSub operation for parent path [${path.join('.')}] ${noEvents}`;
    // The new events go after the existing sub-events.
    insertCopies(parent.subEvents, events, parent.subEvents.getEventsCount());
    return undefined;
  },
  replaceKeepSubEvents(root, { path, events }) {
    const { parentList, eventIndexInParentList: index } = getParentListAndIndex(root, path, 'access');
    const { subEvents } = parentList.getEventAt(index);
    if (!events[0]) return `Replace operation for path [${path.join('.')}] ${noEvents}`;
    // Checked before the first change, so that a skipped operation leaves the old event whole.
    // Without existing sub-events, a new event of any type will do.
    if (!subEvents.isEmpty() && !events[0].canHaveSubEvents())
      return `Replace operation for path [${path.join('.')}] skipped: the new event cannot hold the existing sub-events.`;
    // The old event has to stay until its sub-events are moved out. With index 3 and two new
    // events, those go to 4 and 5, the sub-events move into the one at 4, and removing 3 brings
    // the new ones to 3 and 4.
    insertCopies(parentList, events, index + 1);
    const newSubEvents = parentList.getEventAt(index + 1).subEvents;
    // Iterates over a copy, because each move shrinks the original list. Inserting from position 0
    // puts the kept sub-events before those that the new event brings itself.
    for (const [at, subEvent] of [...subEvents.events].entries())
      subEvents.moveEventToAnotherEventsList(subEvent, newSubEvents, at);
    parentList.removeEventAt(index);
    return undefined;
  },
  insertActionsConditionsAtEnd: copyInstructions(['conditions', 'actions', 'whileConditions'], 'end'),
  insertActionsConditionsAtStart: copyInstructions(['conditions', 'actions', 'whileConditions'], 'start'),
  replaceAllActions: copyInstructions(['actions'], 'instead'),
  replaceAllConditions: copyInstructions(['conditions', 'whileConditions'], 'instead'),
};

type PlanOperations = (path: number[], root: EventsList) => Omit<Operation, 'events'>[];

const atTarget =
  (type: Operation['type']): PlanOperations =>
  (path) => [{ type, path }];

/**
 * `planChange` compares with this constant to recognize a full replacement, so both names have to
 * share it. The deletion ranks before the insertion, which then fills the freed place.
 */
const replaceEntirely: PlanOperations = (path) => [
  { type: 'delete', path },
  { type: 'insert', path, insertKind: 'replacement' },
];

const operationsByName: Record<string, PlanOperations> = {
  insert_and_replace_event: replaceEntirely,
  replace_entire_event_and_sub_events: replaceEntirely,
  replace_event_but_keep_existing_sub_events: atTarget('replaceKeepSubEvents'),
  insert_before_event: (path) => [{ type: 'insert', path, insertKind: 'before' }],
  // `with` returns a new array and leaves the resolved path alone: after [2, 1] means inserting at
  // [2, 2].
  insert_after_event: (path) => [
    { type: 'insert', path: path.with(-1, path.at(-1)! + 1), insertKind: 'after' },
  ],
  insert_as_sub_event: atTarget('insertAsSub'),
  insert_actions_conditions_at_end: atTarget('insertActionsConditionsAtEnd'),
  insert_actions_conditions_at_start: atTarget('insertActionsConditionsAtStart'),
  replace_all_actions: atTarget('replaceAllActions'),
  replace_all_conditions: atTarget('replaceAllConditions'),
  delete_event: atTarget('delete'),
  // The count is taken while planning. It still is the end of the sheet when applied, as the
  // operations run from the end to the start.
  insert_at_end: (_, root) => [{ type: 'insert', path: [root.getEventsCount()], insertKind: 'after' }],
};

/** Of the operations that overwrite their target: whether its sub-events are lost, too. */
export const overwritesSubEvents: ReadonlyMap<string, boolean> = new Map([
  ['insert_and_replace_event', true],
  ['replace_entire_event_and_sub_events', true],
  ['delete_event', true],
  ['replace_event_but_keep_existing_sub_events', false],
  ['replace_all_actions', false],
  ['replace_all_conditions', false],
]);

/** Returns the path, or the start of an error text. */
function resolveTarget(root: EventsList, target: string): number[] | string {
  // A generated id is tried before the path notation. An ambiguous id is refused, since picking
  // one of the matches could change the wrong event.
  const [path, ...others] = findEventPathsByAiGeneratedEventId(root, target);
  if (others.length > 0)
    return `aiGeneratedEventId "${target}" matches ${others.length + 1} events. Target a single event by its path (e.g. "event-7") instead.`;
  try {
    // This only parses the path. Whether an event stands there shows when the operation runs.
    return path ?? parseEventPath(target);
  } catch {
    return `Could not find event with aiGeneratedEventId "${target}" and could not parse as path.`;
  }
}

function keepCodeSettings(event: BaseEvent | undefined, replaced: BaseEvent | null): void {
  // Only code that replaces code can take the settings over. EventScript doesn't write them, so a
  // rewritten event would lose them otherwise.
  if (event?.type !== eventTypes.jsCode || replaced?.type !== eventTypes.jsCode) return;
  const { useStrict, eventsSheetExpanded } = vn.asJsCodeEvent(replaced);
  Object.assign(event, { useStrict, eventsSheetExpanded });
}

function planChange(
  root: EventsList,
  { operationName: name, operationTargetEvent: target, generatedEvents }: GeneratedChange,
  loadEvents: (json: string) => readonly BaseEvent[],
  errors: string[],
): Operation[] {
  // Records the problem and returns no operations, so that callers can return the result directly.
  const skip = (error: string): Operation[] => {
    errors.push(error);
    return [];
  };
  if (target?.includes(',')) {
    if (name !== 'delete_event')
      return skip(`Operation "${name}" does not support multiple comma separated events as target.`);
    // Parts are trimmed and blank ones dropped: "event-1, ,event-3" deletes two events. A part
    // that can't be resolved is reported, and the others are still deleted.
    const parts = target.split(',').flatMap((part) => part.trim() || []);
    return parts.flatMap((part) => {
      const path = resolveTarget(root, part);
      return typeof path === 'string'
        ? skip(`${path} Skipping deletion of "${part}".`)
        : [{ type: 'delete', path, events: [] }];
    });
  }
  if (!target && name !== 'insert_at_end')
    return skip(`Skipping operation "${name}" due to missing operationTargetEvent path.`);
  // Only `insert_at_end` gets here without a target, and its plan ignores the path.
  const path = target ? resolveTarget(root, target) : [];
  if (typeof path === 'string') return skip(`${path} Skipping operation "${name}".`);
  // A plain lookup would also find inherited names such as "constructor".
  if (!Object.hasOwn(operationsByName, name))
    return skip(`Unknown operationName: "${name}". Skipping operation.`);

  const plan = operationsByName[name]!;
  const hasEvents = !!generatedEvents && name !== 'delete_event';
  // Text that can't be loaded throws, and the caller then skips this change alone.
  const events = hasEvents ? loadEvents(generatedEvents) : [];
  // Only a report: the plan goes on, because an operation such as `replace_all_actions` still has
  // an effect without events.
  if (hasEvents && events.length === 0)
    errors.push(
      `Generated events for operation "${name}" (path: ${target || 'N/A'}) are empty. Insertion might not add any events.`,
    );
  // The deletion alone would lose the event.
  if (plan === replaceEntirely && events.length === 0)
    return skip(`Replace operation for path [${path.join('.')}] ${noEvents}`);
  // Has to happen while planning, as the replaced event is still in the sheet then. Only the first
  // generated event takes the settings over.
  if (plan === replaceEntirely || name === 'replace_event_but_keep_existing_sub_events')
    keepCodeSettings(events[0], getEventAtPath(root, path));
  return plan(path, root).map((operation) => ({ ...operation, events }));
}

/** From the end of the sheet to its start, so that no operation moves the target of a later one. */
function orderOperations(operations: Operation[]): Operation[] {
  // Ranks operations at the same path: -1 replaces instructions, 0 changes the event, 1 deletes
  // it, 2 to 4 insert. A deletion after an insertion at the same place would remove the new event
  // instead of the old one.
  const getRank = ({ type, insertKind }: Operation) => {
    if (insertKind) return 2 + insertKinds.indexOf(insertKind);
    // They replace what was there before the call, not what it adds.
    if (type === 'replaceAllActions' || type === 'replaceAllConditions') return -1;
    return Number(type === 'delete');
  };
  // A repeated deletion would remove the event that moved up into the place. The size is read
  // before `add` runs, so equal sizes mean that the path was already there; each operation may
  // therefore be tested only once.
  const deleted = new Set<string>();
  const isRepeated = ({ type, path }: Operation) =>
    type === 'delete' && deleted.size === deleted.add(path.join('.')).size;
  // `order` settles what path and rank leave equal. For insertions A and B at [2], B goes in first
  // and A then pushes it to 3, so they read A, B. Other operations run in the order given.
  return operations
    .filter((operation) => !isRepeated(operation))
    .map((operation, order) => ({ ...operation, order }))
    .sort(
      (one, other) =>
        comparePathLists(other.path, one.path) ||
        getRank(one) - getRank(other) ||
        // Insertions at one place push each other down: the last goes first.
        (one.insertKind ? other.order - one.order : one.order - other.order),
    );
}

export function applyGeneratedEventOperations(
  project: Project,
  rootEventsList: EventsList,
  changes: readonly GeneratedChange[],
  aiGeneratedEventId: string,
): { applied: number; errors: string[] } {
  const errors: string[] = [];
  const loadedLists: EventsList[] = [];
  const loadEvents = (json: string) => {
    const list = new vn.EventsList();
    // Registered before it is filled, so that it is also deleted at the end when loading fails.
    loadedLists.push(list);
    unserializeFromJSObject(list, JSON.parse(json), 'unserializeFrom', project);
    // Marks only the top-level events. `resolveTarget` refuses an id that matches several.
    for (const event of list.events) event.setAiGeneratedEventId(aiGeneratedEventId);
    return list.events;
  };
  // All changes are planned before the first is applied, so their targets refer to the sheet as it
  // was before the call.
  const operations = changes.flatMap((change) => {
    try {
      return planChange(rootEventsList, change, loadEvents, errors);
    } catch (error) {
      errors.push(
        `Error processing event change (operation: "${change.operationName}", path: "${change.operationTargetEvent || 'N/A'}"): ${getErrorMessage(error)}. Skipping this change.`,
      );
      return [];
    }
  });

  // Counts operations, not changes: a full replacement adds two, and a deletion of three events
  // adds three.
  let applied = 0;
  for (const operation of orderOperations(operations)) {
    try {
      // A skipped or failed operation doesn't undo the earlier ones, and the later ones still run.
      const skipped = appliers[operation.type](rootEventsList, operation);
      if (skipped) errors.push(skipped);
      else applied++;
    } catch (error) {
      errors.push(
        `Error applying event operation type ${operation.type} for path [${operation.path.join('.')}]: ${getErrorMessage(error)}`,
      );
    }
  }
  // Only now, as the operations above read events from these lists.
  for (const list of loadedLists) list.delete();
  return { applied, errors };
}
