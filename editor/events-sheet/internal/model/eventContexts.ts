/** Where events are. Places are looked up by identity when they are needed: every edit can shift them. */
import type { BaseEvent, EventsList, Instruction, InstructionsList } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';

export interface EventContext {
  readonly event: BaseEvent;
  readonly eventsList: EventsList;
  readonly indexInList: number;
  readonly parent: EventContext | null;
}

export interface InstructionsListContext {
  readonly event: BaseEvent;
  readonly instrsList: InstructionsList;
  readonly isCondition: boolean;
}

export interface InstructionContext extends InstructionsListContext {
  readonly instruction: Instruction;
}

export type InstructionListLabel = 'conditions' | 'actions' | 'whileConditions';

export function instructionListLabelOf(list: InstructionsListContext): InstructionListLabel {
  if (!list.isCondition) return 'actions';
  return list.instrsList === list.event.whileConditions ? 'whileConditions' : 'conditions';
}

/** In the order of the sheet, folded or not. With `topLevelOnly`, events inside another of them are left out. */
export function locateEvents(
  root: EventsList,
  events: Iterable<BaseEvent>,
  { topLevelOnly = false } = {},
): EventContext[] {
  const wanted = new Set(events);
  const found: EventContext[] = [];
  const visit = (eventsList: EventsList, parent: EventContext | null) => {
    for (let indexInList = 0; indexInList < eventsList.events.length && wanted.size > 0; indexInList++) {
      const event = eventsList.events[indexInList]!;
      const isWanted = wanted.delete(event);
      if (!isWanted && event.subEvents.events.length === 0) continue;
      const context = { event, eventsList, indexInList, parent };
      if (isWanted) found.push(context);
      if (!isWanted || !topLevelOnly) visit(event.subEvents, context);
    }
  };
  visit(root, null);
  return found;
}

export const locateEvent = (root: EventsList, event: BaseEvent | undefined): EventContext | undefined =>
  event && locateEvents(root, [event])[0];

/** The indexes from the root list down to the event. */
export const getEventPath = ({ parent, indexInList }: EventContext): number[] => [
  ...(parent ? getEventPath(parent) : []),
  indexInList,
];

const loopTypes: readonly string[] = [
  eventTypes.while,
  eventTypes.repeat,
  eventTypes.forEach,
  eventTypes.forEachChildVariable,
];

/** All loops share the methods for their counter. */
export const asLoopEvent = (event: BaseEvent | undefined) =>
  event && loopTypes.includes(event.type) ? vn.asRepeatEvent(event) : undefined;

export const isTextEvent = ({ type }: Pick<BaseEvent, 'type'>): boolean =>
  type === eventTypes.comment || type === eventTypes.group;
