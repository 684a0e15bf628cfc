/** Moving events by drag and drop, and how rows of the events tree relate to each other. */
import type { BaseEvent, EventsList } from '@core/library';

/** Where a row stands in the events tree. */
export interface EventsTreePosition {
  /** The indexes from the top list down to the event, one per level. */
  nodePath: readonly number[];
}

export interface MovableEventsNode {
  /** Absent on rows that hold no event. */
  event?: BaseEvent | null;
  eventsList: EventsList;
  indexInList: number;
}

interface NodeMove {
  targetNode: MovableEventsNode;
  node: MovableEventsNode;
}

/** `toIndex` is counted after the removal. An index outside the target list, such as -1, appends. */
export function moveEventToEventsList(move: {
  targetEventsList: EventsList;
  movingEvent: BaseEvent;
  initialEventsList: EventsList;
  toIndex: number;
}): void {
  move.initialEventsList.moveEventToAnotherEventsList(move.movingEvent, move.targetEventsList, move.toIndex);
}

/** Makes the event the first sub-event of the target. */
export function moveEventNodeInside({ targetNode, node }: NodeMove): void {
  if (!targetNode.event || !node.event) return;
  node.eventsList.moveEventToAnotherEventsList(node.event, targetNode.event.getSubEvents(), 0);
}

export const moveEventNodeAbove = (move: NodeMove): void => moveNextTo(move, 0);
export const moveEventNodeBelow = (move: NodeMove): void => moveNextTo(move, 1);

function moveNextTo({ targetNode, node }: NodeMove, offset: 0 | 1): void {
  if (!targetNode.event || !node.event || targetNode.event === node.event) return;
  const removalShiftsTarget =
    node.eventsList === targetNode.eventsList && node.indexInList < targetNode.indexInList;
  const toIndex = targetNode.indexInList + offset - (removalShiftsTarget ? 1 : 0);
  node.eventsList.moveEventToAnotherEventsList(node.event, targetNode.eventsList, toIndex);
}

const startsWith = (path: readonly number[], prefix: readonly number[]) =>
  prefix.every((index, level) => path[level] === index);

/** Whether `node` lies under `ancestor`, at any depth. */
export const isDescendantNode = (ancestor: EventsTreePosition, node: EventsTreePosition): boolean =>
  node.nodePath.length > ancestor.nodePath.length && startsWith(node.nodePath, ancestor.nodePath);

export const areSiblingNodes = (a: EventsTreePosition, b: EventsTreePosition): boolean =>
  a.nodePath.length === b.nodePath.length && startsWith(b.nodePath, a.nodePath.slice(0, -1));

/** Only compares the last indexes: test `areSiblingNodes` too when both must be in the same list. */
export const isNodeJustBelow = (above: EventsTreePosition, node: EventsTreePosition): boolean =>
  node.nodePath.at(-1)! - 1 === above.nodePath.at(-1);
