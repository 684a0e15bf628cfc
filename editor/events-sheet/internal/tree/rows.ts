import type { BaseEvent, EventsList } from '@core/library';
import type { EventContext } from '../model/eventContexts';

export interface EventsTreeNode extends EventContext {
  readonly parent: EventsTreeNode | null;
  readonly depth: number;
  /** The event is disabled, or one of its ancestors is. */
  readonly disabled: boolean;
}

/** One row for each event that no folded event hides. Runs after every edit, so it reads fields and no methods. */
export function flattenEventsTree(
  eventsList: EventsList,
  parent: EventsTreeNode | null = null,
  rows: EventsTreeNode[] = [],
): EventsTreeNode[] {
  const { events } = eventsList;
  const depth = parent ? parent.depth + 1 : 0;
  const isParentDisabled = !!parent?.disabled;
  for (let indexInList = 0; indexInList < events.length; indexInList++) {
    const event = events[indexInList]!;
    const row = {
      event,
      eventsList,
      indexInList,
      parent,
      depth,
      disabled: isParentDisabled || event.disabled,
    };
    rows.push(row);
    const { subEvents } = event;
    if (subEvents.events.length > 0 && !event.folded) flattenEventsTree(subEvents, row, rows);
  }
  return rows;
}

export const isLastSibling = (row: EventContext): boolean =>
  row.indexInList === row.eventsList.events.length - 1;

export const isAtOrUnder = (row: EventContext | null | undefined, event: BaseEvent | null): boolean =>
  !!row && (row.event === event || isAtOrUnder(row.parent, event));

/** The index of the first row after a row and its sub-events. */
export function getEndOfBranch(rows: readonly EventsTreeNode[], index: number): number {
  const { depth } = rows[index]!;
  let end = index + 1;
  while (end < rows.length && rows[end]!.depth > depth) end++;
  return end;
}
