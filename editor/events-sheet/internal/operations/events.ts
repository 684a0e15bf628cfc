/** Adding, deleting, moving and replacing events. Without the selection that it needs, an operation does nothing. */
import type { BaseEvent, EventsFunction, EventsList } from '@core/library';
import type { Json } from '@core/serialization/json';
import { eventTypes } from '@core/tables/eventTypes';
import { getFreeFunctionType } from '@editor/extensions/functionTypes';
import { getPreviousExecutableEventIndex, isValidElseEvent } from '@editor/project/events/elseEvents';
import { mapFor } from '@editor/project/mapFor';
import { t } from '@foundation/i18n';
import { getScreenType } from '@ui/window/useScreenType';
import { isTextEvent, locateEvents } from '../model/eventContexts';
import type { Sheet } from '../model/Sheet';
import {
  eventsSelectionOf,
  selectionHasAnything,
  selectionHasExecutableEvent,
  selectionInstructionEvents,
  selectionLastEvent,
  selectionLastEventWithSubEvents,
  selectionLastEventWithVariables,
} from '../model/selection';
import { flattenEventsTree } from '../tree/rows';
import { editEvents } from './history';

/** A gap in a list: what is put there gets this index. */
export interface InsertionPoint {
  eventsList: EventsList;
  index: number;
}

export const endOf = (eventsList: EventsList): InsertionPoint => ({
  eventsList,
  index: eventsList.getEventsCount(),
});

/** Comments and groups introduce what follows, so they go above the selection; other events go below. */
function getInsertionPoint(sheet: Sheet, type: string): InsertionPoint {
  const selected = sheet.locate(selectionLastEvent(sheet.selection));
  if (!selected) return endOf(sheet.events);
  return { eventsList: selected.eventsList, index: selected.indexInList + (isTextEvent({ type }) ? 0 : 1) };
}

export function addNewEvent(sheet: Sheet, type: string, point = getInsertionPoint(sheet, type)): BaseEvent {
  let event!: BaseEvent;
  editEvents(sheet, { type: 'ADD', events: [] }, () => {
    event = point.eventsList.insertNewEvent(sheet.project, type, point.index);
    return [event];
  });
  const startsTyping = isTextEvent(event) && getScreenType() !== 'touch';
  if (startsTyping) sheet.store.update({ typedEvent: event });
  sheet.reveal({ event, shouldFocus: !startsTyping });
  sheet.eventAdded.emit();
  return event;
}

export function addSubEvent(sheet: Sheet): void {
  const parent = selectionLastEventWithSubEvents(sheet.selection);
  if (parent) addNewEvent(sheet, eventTypes.standard, endOf(parent.getSubEvents()));
}

export function addLocalVariable(sheet: Sheet): void {
  const event = selectionLastEventWithVariables(sheet.selection);
  if (event)
    sheet.openDialog({ kind: 'localVariables', event, variableName: 'Variable', shouldCreate: true });
}

function removeEvents(sheet: Sheet, events: readonly BaseEvent[]): void {
  const contexts = locateEvents(sheet.events, events, { topLevelOnly: true });
  for (const { eventsList, indexInList } of contexts.reverse()) eventsList.removeEventAt(indexInList);
}

export function deleteSelection(sheet: Sheet): void {
  const { selection } = sheet;
  if (!selectionHasAnything(selection)) return;
  const events = [...selection.selectedEvents, ...selectionInstructionEvents(selection)];
  const list = selection.selectedEvents.length === 0 ? selection.selectedInstructions[0] : undefined;
  const place = list && { list, index: list.instrsList.instructions.indexOf(list.instruction) };
  const row = flattenEventsTree(sheet.events).findIndex(({ event }) => events.includes(event));
  sheet.focus();
  editEvents(sheet, { type: 'DELETE', events, place }, () => {
    const remover = new vn.EventsRemover();
    for (const event of selection.selectedEvents) remover.addEventToRemove(event);
    for (const { instruction } of selection.selectedInstructions) remover.addInstructionToRemove(instruction);
    remover.launch(sheet.events);
    remover.delete();
  });
  // The arrow keys go on from what has taken its place.
  const takeFrom = <Item>(items: readonly Item[], index: number) => items[index] ?? items.at(-1);
  const event = place ? place.list.event : takeFrom(flattenEventsTree(sheet.events), row)?.event;
  const instruction = place && takeFrom(place.list.instrsList.instructions, place.index);
  if (event) sheet.reveal({ event, instruction, shouldFocus: true });
}

export function toggleDisabled(sheet: Sheet): void {
  if (!selectionHasExecutableEvent(sheet.selection)) return;
  const events = sheet.selection.selectedEvents;
  editEvents(sheet, { events }, () => {
    for (const event of events) if (event.isExecutable()) event.setDisabled(!event.isDisabled());
  });
}

/** `index` counts the event itself while it is still in its old place. */
export function moveEvent(sheet: Sheet, event: BaseEvent, { eventsList, index }: InsertionPoint): void {
  const from = sheet.locate(event);
  if (!from) return;
  const isSameList = from.eventsList === eventsList;
  const toIndex = isSameList && from.indexInList < index ? index - 1 : index;
  if (isSameList && toIndex === from.indexInList) return;
  sheet.focus();
  editEvents(sheet, { events: [event] }, () => {
    from.eventsList.moveEventToAnotherEventsList(event, eventsList, toIndex);
    return [event];
  });
}

/** The content carries over as far as the new type has it. */
export function replaceSelectedEventType(sheet: Sheet, type: string): void {
  const context = sheet.locate(sheet.selection.selectedEvents.at(-1));
  if (!context) return;
  const { event, eventsList, indexInList } = context;
  editEvents(sheet, { events: [event] }, () => {
    eventsList.insertNewEvent(sheet.project, type, indexInList).load(event.save());
    eventsList.removeEventAt(indexInList + 1);
  });
  const replacement = eventsList.getEventAt(indexInList);
  sheet.select(eventsSelectionOf([replacement]));
  sheet.reveal({ event: replacement, shouldFocus: true });
}

/** In the order of the sheet, which is the order in which they run, without those inside another of them. */
const getTopLevelEvents = (sheet: Sheet, events: readonly BaseEvent[]): BaseEvent[] =>
  locateEvents(sheet.events, events, { topLevelOnly: true }).map(({ event }) => event);
export const getSelectedTopLevelEvents = (sheet: Sheet): BaseEvent[] =>
  getTopLevelEvents(sheet, sheet.selection.selectedEvents);

/** Puts one new event where the last of `events` is, in one step. */
function replaceEvents(sheet: Sheet, events: BaseEvent[], type: string, fill: (event: BaseEvent) => void) {
  const place = sheet.locate(events.at(-1));
  if (!place) return;
  let replacement!: BaseEvent;
  editEvents(sheet, { events }, () => {
    replacement = place.eventsList.insertNewEvent(sheet.project, type, place.indexInList);
    fill(replacement);
    removeEvents(sheet, events);
    return [replacement];
  });
  sheet.reveal({ event: replacement, shouldFocus: true });
}

const runs = (event: BaseEvent): boolean => !event.isDisabled() && event.isExecutable();
/**
 * The event with each "Else" after it, which would always run after a group, and never after a call without conditions.
 * Unless the chain may start with the event, also with what it is an "Else" of. Comments in between come along.
 */
function getChain(sheet: Sheet, event: BaseEvent, startsHere = false): BaseEvent[] {
  const place = sheet.locate(event);
  if (!place) return [event];
  const { eventsList, indexInList } = place;
  const { events } = eventsList;
  const isElse = (index: number) =>
    events[index]?.type === eventTypes.else && isValidElseEvent(eventsList, index);
  const findNext = (index: number) => events.findIndex((each, at) => at > index && runs(each));
  // A comment or a disabled event can be in the middle of a chain.
  if (!runs(event) && !isElse(findNext(indexInList))) return [event];
  let start = indexInList;
  let end = indexInList;
  while (!startsHere && (isElse(start) || !runs(events[start]!)))
    start = getPreviousExecutableEventIndex(eventsList, start);
  // Also one after a loop, which is an "Else" of nothing and always runs.
  while (events[findNext(end)]?.type === eventTypes.else) end = findNext(end);
  return events.slice(start, end + 1);
}
const getWithChains = (sheet: Sheet, events: readonly BaseEvent[]): BaseEvent[] =>
  getTopLevelEvents(
    sheet,
    events.flatMap((event) => getChain(sheet, event)),
  );

export function moveEventsIntoNewGroup(sheet: Sheet): void {
  const events = getWithChains(sheet, getSelectedTopLevelEvents(sheet));
  replaceEvents(sheet, events, eventTypes.group, (group) => {
    vn.asGroupEvent(group).setName(t('Grouped events'));
    group.setFolded(true);
    for (const [index, event] of events.entries()) group.getSubEvents().insertEvent(event, index);
  });
}

export function extractEventsToFunction(sheet: Sheet): void {
  const selected = getSelectedTopLevelEvents(sheet);
  const [first] = selected;
  if (!first) return;
  // The end of a chain can be replaced by a call that is an "Else" itself.
  const end = getChain(sheet, first, true);
  const isEnd = selected.every((event) => end.includes(event));
  const events = isEnd ? end : getWithChains(sheet, selected);
  const outerEvents: Json[] = [];
  for (let outer = sheet.locate(first)?.parent; outer; outer = outer.parent)
    outerEvents.push({ ...outer.event.save(), events: [] });
  const serializedEvents = events.map((event) => event.save());
  sheet.openDialog({ kind: 'extraction', events, serializedEvents, outerEvents });
}

export function replaceEventsByFunctionCall(
  sheet: Sheet,
  events: BaseEvent[],
  extensionName: string,
  eventsFunction: EventsFunction,
): void {
  const parameters = eventsFunction.getParameters();
  const names = mapFor(0, parameters.getParametersCount(), (at) => parameters.getParameterAt(at).getName());
  // The call runs when they did: in the function, an "Else" follows nothing, and runs by its own conditions.
  const running = events.filter(runs);
  const isElse = running.length > 0 && running.every(({ type }) => type === eventTypes.else);
  const type = isElse ? eventTypes.else : eventTypes.standard;
  replaceEvents(sheet, events, type, (event) => {
    const call = new vn.Instruction();
    call.setType(getFreeFunctionType(extensionName, eventsFunction));
    // The first and the last parameter are filled by the generated code.
    for (const [index, name] of ['', ...names, ''].entries()) call.setParameter(index, name);
    vn.asStandardEvent(event).getActions().push_back(call);
    call.delete();
  });
}

export function openEventsContextAnalyzer(sheet: Sheet): void {
  const copies = new vn.EventsList();
  for (const [index, event] of sheet.selection.selectedEvents.entries()) copies.insertEvent(event, index);
  const analyzer = new vn.EventsContextAnalyzer(vn.JsPlatform.get());
  analyzer.launch(copies, sheet.props.projectScopedContainersAccessor.get());
  const context = analyzer.getEventsContext();
  const objectOrGroupNames = context.getReferencedObjectOrGroupNames().toNewVectorString().toJSArray();
  const behaviorNames = objectOrGroupNames.map(
    (name) => [name, context.getBehaviorNamesOfObjectOrGroup(name).toNewVectorString().toJSArray()] as const,
  );
  const result = {
    objectsNames: context.getObjectNames().toNewVectorString().toJSArray(),
    objectOrGroupNames,
    objectOrGroupBehaviorNames: new Map(behaviorNames.filter(([, names]) => names.length > 0)),
  };
  analyzer.delete();
  copies.delete();
  sheet.openDialog({ kind: 'analysis', result });
}
