/** Finds where a batch of EventScript goes, and refuses what would lose events or do something else than it says. */
import type { BaseEvent, EventsList } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { isValidElseEvent } from '@editor/project/events/elseEvents';
import type { GenerationBatch, PlacementRelation } from '@editor/services/generatedEvents';
import {
  type EventsByPath,
  findEventPathsByIdOrGroupName,
  getAncestorPaths,
  getParentEventPath,
  isDescendantEventPath,
  toEventId,
  toPathList,
} from '../eventScript/eventPaths';
import { renderEventSource, replacesSubEvents } from '../eventScript/sourceEdits';
import { renderActionAsEventScript, renderConditionAsEventScript } from '../eventScript/writeEventScript';
import { refuse } from '../model/results';

/**
 * Made by `findPlacement` from the sheet as it was before the call. The checks below compare it
 * with the script's events and with the placements of the other batches.
 */
export interface Placement {
  relation: PlacementRelation;
  /** The paths of the targets: none at the end of the sheet, several only for a deletion. */
  paths: string[];
  /** The first of them. */
  target?: BaseEvent;
  /** The events whose local variables the script sees, outermost first. */
  enclosingEvents: BaseEvent[];
  /**
   * Also true for relations that only take the script's instructions: there the `else` itself
   * isn't inserted, and `ifEvent` stays unset.
   */
  canStartWithElse: boolean;
  /** The event of the sheet that such an `else` belongs to. */
  ifEvent?: BaseEvent;
  /** The events come between an `if` and its `else`. */
  isBeforeElse?: boolean;
}

/** Whether only the script's instructions are used, and put into the target. */
const takesInstructions = (relation: PlacementRelation) => /actions|conditions/.test(relation);

/** Whether the target itself goes, or is written anew. */
export const removesTarget = (relation: PlacementRelation): boolean =>
  relation === 'delete' || replacesSubEvents(relation) !== undefined;

/**
 * Disabled events and those that can't be executed are passed over wherever the code looks for the
 * neighbor of an `else`.
 */
const isRun = (event: BaseEvent) => event.isExecutable() && !event.disabled;

const readAgain =
  'Ids change when events are inserted or deleted: read them again with `read_events_source`.';

/**
 * Ids and group names come first. Only if neither matches is the text compared with the id that a
 * generation left on its events. Several matches are refused rather than guessed, with the ids to
 * choose from.
 */
function findTargetPath(id: string, eventsByPath: EventsByPath): string {
  const named = findEventPathsByIdOrGroupName(id, eventsByPath);
  const generated = [...eventsByPath].flatMap(([path, event]) =>
    id && event.aiGeneratedEventId === id ? path : [],
  );
  const paths = named.length > 0 ? named : generated;
  if (paths.length > 1)
    refuse(`"${id}" names several events: use one of ${paths.map(toEventId).join(', ')}.`);
  return paths[0] ?? refuse(`No event found for "${id}" (\`placement_target_event_id\`). ${readAgain}`);
}

/**
 * Returns an empty list only for `append_to_end`. Other relations give one path, and `delete` one
 * for each listed target.
 */
function findTargetPaths(
  relation: PlacementRelation,
  id: string | null,
  eventsByPath: EventsByPath,
): string[] {
  if (relation === 'append_to_end')
    return id
      ? refuse(
          '`append_to_end` takes no target. For the end of a group or an event, use `insert_as_sub_event`.',
        )
      : [];
  if (!id)
    refuse(
      `\`${relation}\` needs \`placement_target_event_id\`: an id such as "event-2.1", or a group's name.`,
    );
  // The whole text is tried as one name first, so a group called "Doors, keys" can be deleted in
  // spite of its comma. "event-1, event-3" matches nothing as a whole, and is split.
  const isList = relation === 'delete' && findEventPathsByIdOrGroupName(id, eventsByPath).length === 0;
  return (isList ? id.split(',') : [id]).map((each) => findTargetPath(each.trim(), eventsByPath));
}

/** Without indentation, ids and comment lines. */
const getSignificantLines = (source: string) =>
  source.split('\n').flatMap(
    (line) =>
      line
        .trim()
        .replace(/^#.*|# event-[\d.]+$/, '')
        .trim() || [],
  );

/** The agent's picture of the sheet may be stale. */
function checkExpectations(batch: GenerationBatch, path: string, eventsByPath: EventsByPath): void {
  // Both expectations are optional, and only what was given is compared.
  const { placementExpectedParentEventId: parentId, expectedEventSource } = batch;
  const parentPath = getParentEventPath(path);
  // For `insert_as_sub_event`, the target becomes the parent of the new events, so its own id is
  // accepted as well. With the target event-2.1, both "event-2" and "event-2.1" pass.
  const parentPaths = [parentPath, batch.placementRelation === 'insert_as_sub_event' && path];
  if (
    parentId &&
    !findEventPathsByIdOrGroupName(parentId, eventsByPath).some((each) => parentPaths.includes(each))
  )
    refuse(
      `${toEventId(path)} is ${parentPath ? `in ${toEventId(parentPath)}` : 'a root event'}, not in "${parentId}". ${readAgain}`,
    );
  // A script made from edits is built on the target's source itself, so it isn't compared again.
  if (!expectedEventSource || batch.isEventScriptFromEdits) return;
  const lines = getSignificantLines(renderEventSource(eventsByPath.get(path)!, path, true));
  // The first significant line must be the same. The others only have to occur somewhere in the
  // source, so an excerpt that skips lines is accepted. `pass` is left out as a mere filler.
  const expected = getSignificantLines(expectedEventSource).filter((line) => line !== 'pass');
  const present = new Set(lines);
  if (expected[0] !== lines[0] || !expected.every((line) => present.has(line)))
    refuse(
      `${toEventId(path)} is not the \`expected_event_source\`: it starts with \`${lines[0]}\`. ${readAgain}`,
    );
}

/** What an `else` at this index of the list would belong to. */
function findIf(
  list: EventsList,
  index = list.events.length,
): Pick<Placement, 'canStartWithElse' | 'ifEvent'> {
  // Looks back from the index for the nearest event that runs. With an `if`, a disabled event and
  // index 2, it finds the `if`. If the nearest one can't have an `else`, the search doesn't go
  // further back.
  const ifEvent = list.events.slice(0, index).findLast(isRun);
  return ifEvent && canHaveElse(ifEvent) ? { canStartWithElse: true, ifEvent } : { canStartWithElse: false };
}

/** Throws with what is wrong. */
export function findPlacement(
  batch: GenerationBatch,
  root: EventsList,
  eventsByPath: EventsByPath,
): Placement {
  // Without a relation, the events go to the end of the sheet. If there is a target, though, that
  // default would silently ignore it, so the call is refused.
  const { placementRelation, placementTargetEventId: id } = batch;
  if (placementRelation === '(unspecified)' && id)
    refuse('`placement_relation` is missing: say where the events go relative to the target.');
  const relation = placementRelation === '(unspecified)' ? 'append_to_end' : placementRelation;
  const paths = findTargetPaths(relation, id, eventsByPath);
  // With several targets, which only a deletion has, the expectations are checked and the
  // surroundings determined for the first one.
  const [path] = paths;
  if (path === undefined) return { relation, paths, enclosingEvents: [], ...findIf(root) };

  checkExpectations(batch, path, eventsByPath);
  const target = eventsByPath.get(path)!;
  // Outermost first, so the last one is the parent. A root event has none, and its list is the
  // sheet itself.
  const ancestors = getAncestorPaths(path)
    .toReversed()
    .map((each) => eventsByPath.get(each)!);
  // Used for relations that put something inside the target, where its own local variables are
  // visible, too. Beside the target, or in its place, only those of the ancestors are.
  const placement = { relation, paths, target, enclosingEvents: [...ancestors, target] };
  if (takesInstructions(relation)) {
    if (!target.actions)
      refuse(`${toEventId(path)} has no conditions or actions: \`${relation}\` can't change it.`);
    return { ...placement, canStartWithElse: true };
  }
  if (relation === 'insert_as_sub_event') {
    if (!target.canHaveSubEvents())
      refuse(`${toEventId(path)} can't have sub-events: use \`insert_after_event\`.`);
    return { ...placement, ...findIf(target.subEvents) };
  }
  // The position among the siblings where the script's events will start. For event-2.1 that is 2
  // after it, and 1 before it or in its place.
  const index = toPathList(path).at(-1)! + (relation === 'insert_after_event' ? 1 : 0);
  const list = ancestors.at(-1)?.subEvents ?? root;
  const next = list.events.slice(index).find(isRun);
  // A target that doesn't run had no part in the chain of `if` and `else`. What replaces it is as
  // new there as an inserted event.
  const isAddition = relation.startsWith('insert_') || !isRun(target);
  const isBeforeElse = isAddition && isValidElseEvent(list, index) && next?.type === eventTypes.else;
  return { ...placement, enclosingEvents: ancestors, ...findIf(list, index), isBeforeElse };
}

/** Throws if a batch goes into events that another one removes, or both replace the same instructions. */
export function checkConflict(placement: Placement, other: Placement, otherLabel: string): void {
  // Judges one direction only: whether this batch would be lost through what the other one does.
  // The caller also asks with the two swapped.
  const [path] = placement.paths;
  // Replacing the actions in one batch and the conditions of the same event in another is fine.
  // Replacing the same part twice is not.
  if (
    placement.relation.startsWith('replace_all_') &&
    placement.relation === other.relation &&
    path === other.paths[0]
  )
    refuse(`${otherLabel} also uses \`${placement.relation}\` on ${toEventId(path!)}. Merge the two.`);
  // Tells whether the sub-events of the other batch's target go with it. A replacement that keeps
  // them leaves batches aimed at them valid.
  const removesTree = other.relation === 'delete' || replacesSubEvents(other.relation) === true;
  // Deletions may overlap, as both want the events gone.
  if (!removesTarget(other.relation) || (placement.relation === 'delete' && other.relation === 'delete'))
    return;
  const isBeside =
    placement.relation === 'insert_before_event' || placement.relation === 'insert_after_event';
  // Which placements on the very event that the other batch removes still work. Inserting after
  // event-2 while event-2 is deleted does, as the place in the list remains. Adding a sub-event to
  // it works only if its replacement keeps the sub-events.
  const survives = isBeside || (placement.relation === 'insert_as_sub_event' && !removesTree);
  for (const path of placement.paths)
    if (
      other.paths.some((each) =>
        each === path ? !survives : removesTree && isDescendantEventPath(path, each),
      )
    )
      refuse(
        `${otherLabel} replaces or deletes ${toEventId(path)}, so this batch would be lost. Merge the two.`,
      );
}

/** Whether an `else` after the event can run. */
const canHaveElse = (event: BaseEvent) =>
  isRun(event) &&
  (event.type === eventTypes.standard || event.type === eventTypes.else) &&
  !!event.conditions?.size();

/** Throws if another batch removes the `if` that the script's first `else` belongs to, or puts events between them. */
export function checkIfOfFirstElse(
  { relation, paths, ifEvent }: Placement,
  events: readonly BaseEvent[],
  others: readonly { placement?: Placement; events: readonly BaseEvent[] }[],
  eventsByPath: EventsByPath,
  getEventsAfterCall: (path: string, event: BaseEvent) => readonly BaseEvent[],
): void {
  // Matters only for inserted events whose first running one is an `else`, as that one depends on
  // an event outside the script.
  if (!ifEvent || !relation.startsWith('insert_') || events.find(isRun)?.type !== eventTypes.else) return;
  const [ifPath = ''] = [...eventsByPath].find(([, event]) => event === ifEvent) ?? [];
  // If another batch replaces the `if`, the `else` follows the last running event of that batch's
  // script, so this is the one that must be able to have an `else`.
  const last = getEventsAfterCall(ifPath, ifEvent).findLast(isRun);
  // Another batch with the same relation and target inserts at the same place, so its running
  // events could end up between the two.
  const isBetween = ({ placement, events }: (typeof others)[number]) =>
    placement?.relation === relation && placement.paths[0] === paths[0] && events.some(isRun);
  if (!last || !canHaveElse(last) || others.some(isBetween))
    refuse(`The \`else\` would lose ${toEventId(ifPath)}, its \`if\`, to another batch. Merge the two.`);
}

/**
 * Throws if an `else` would get another `if` or none, or never run.
 *
 * @param events those of the batch
 * @param getEventsAfterCall returns what the whole call makes of an event of the sheet
 */
export function checkElseKeepsIf(
  { relation, paths }: Placement,
  events: readonly BaseEvent[],
  eventsByPath: EventsByPath,
  getEventsAfterCall: (path: string, event: BaseEvent) => readonly BaseEvent[],
): void {
  // The reverse of the check above: here the batch changes an `if`, and the `else` is already in
  // the sheet. Only relations that remove the target or replace its conditions can take an `if`
  // away.
  if (!removesTarget(relation) && relation !== 'replace_all_conditions') return;
  // Undefined for a deletion, and if nothing in the script runs. Otherwise, a following `else`
  // would belong to this event, and there is nothing to refuse if it can have one.
  const last = events.findLast(isRun);
  for (const path of paths) {
    const target = eventsByPath.get(path)!;
    // The `else` after a deleted `else if` still belongs to the `if` before them.
    if (!canHaveElse(target) || (last ? canHaveElse(last) : target.type === eventTypes.else)) continue;
    // The slice below counts positions, so this relies on the map holding the siblings in the
    // order of the sheet.
    const siblings = [...eventsByPath].filter(
      ([each]) => getParentEventPath(each) === getParentEventPath(path),
    );
    for (const [siblingPath, sibling] of siblings.slice(toPathList(path).at(-1)! + 1)) {
      // Looks at the siblings as the whole call leaves them. If event-0 is an `if` and event-1 its
      // `else`, deleting event-0 alone is refused, but deleting "event-0,event-1" passes.
      const next = getEventsAfterCall(siblingPath, sibling).find(isRun);
      if (next?.type === eventTypes.else)
        refuse(
          `${toEventId(siblingPath)} is an \`else\` and would lose its \`if\`. Delete or replace it in the same call.`,
        );
      // The next running event is no `else`, so none further on can have belonged to the target.
      if (next) break;
    }
  }
}

/**
 * Rendered as text to make the conditions of two events comparable. Those of a `while` are
 * included.
 */
const getConditionsText = (events: readonly BaseEvent[]) =>
  events
    .flatMap((event) => [
      ...(event.whileConditions?.instructions ?? []),
      ...(event.conditions?.instructions ?? []),
    ])
    .map(renderConditionAsEventScript)
    .join();

const getActionsText = (events: readonly BaseEvent[]) =>
  events.flatMap(({ actions }) => actions?.instructions.map(renderActionAsEventScript) ?? []).join();

/** Throws if the placement would drop a part of the script's events, or of the target. */
export function checkEventsFit(
  { relation, target, isBeforeElse }: Placement,
  events: readonly BaseEvent[],
): void {
  // Deletions don't get here, as they have no script.
  if (events.length === 0) refuse('The script has no event. To remove one, use the `delete` relation.');
  if (!target) return;
  const isElseIf = (event: BaseEvent) => event.type === eventTypes.else && canHaveElse(event);
  // Between an `if` and its `else`, an `else` with conditions keeps the chain going, and events
  // that don't run don't interrupt it. Any other event would take the `if` away from the `else`.
  if (isBeforeElse && events.some((event) => isRun(event) && !isElseIf(event)))
    refuse('The events would separate an `else` from its `if`. Insert them after the last `else`.');
  // The kept sub-events move into the script's first event, whatever follows it.
  if (replacesSubEvents(relation) === false && !target.subEvents.isEmpty() && !events[0]!.canHaveSubEvents())
    refuse("The first event of the script gets the target's sub-events, but it can't have any.");
  if (!takesInstructions(relation)) return;

  // The conditions and actions are all that is taken, so anything else in the script would vanish
  // without notice. Local variables are tolerated if the target already has some of the same name.
  const isPlain = (event: BaseEvent) =>
    (event.type === eventTypes.standard || event.type === target.type) &&
    !event.disabled &&
    event.subEvents.isEmpty() &&
    (event.variables?.variables ?? []).every(({ name }) => target.variables?.has(name));
  if (!events.every(isPlain))
    refuse(
      `\`${relation}\` only takes the conditions and actions of an \`if\` or \`always\` event, without local variables or sub-events. To change more, use \`replace_event_but_keep_existing_sub_events\`.`,
    );
  if (
    relation === 'replace_all_conditions' &&
    target.whileConditions &&
    !events.some((event) => event.whileConditions)
  )
    refuse('The target is a `while` loop: write its new conditions as `while Condition():`.');
  // Maps a relation to the part of the script it leaves out: replacing the actions ignores the
  // conditions, and the reverse. Other relations have no entry and aren't checked.
  const getIgnoredText = { replace_all_actions: getConditionsText, replace_all_conditions: getActionsText }[
    relation as string
  ];
  const ignored = getIgnoredText?.(events);
  // An ignored part that merely repeats the target's own is accepted, since nothing is lost. So
  // the agent may send the event's unchanged conditions along with its new actions.
  if (ignored && ignored !== getIgnoredText?.([target]))
    refuse(
      `\`${relation}\` would ignore the script's ${getIgnoredText === getActionsText ? 'actions: write `pass` in their place' : 'conditions: write `always:`'}, or use \`replace_event_but_keep_existing_sub_events\`.`,
    );
}
