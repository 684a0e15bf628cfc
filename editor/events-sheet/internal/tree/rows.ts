import type { BaseEvent, EventsList } from '@core/library';
import type { EventContext } from '../model/eventContexts';

export interface EventsTreeNode extends EventContext {
  readonly parent: EventsTreeNode | null;
  readonly depth: number;
  /** The event is disabled, or one of its ancestors is. */
  readonly disabled: boolean;
}

/** One row for each event that no folded event hides. Runs after every edit, so it reads fields and no methods. */
export function flattenEventsTree(root: EventsList): EventsTreeNode[] {
  const rows: EventsTreeNode[] = [];
  const visit = (eventsList: EventsList, parent: EventsTreeNode | null, depth: number) => {
    eventsList.events.forEach((event, indexInList) => {
      const disabled = event.disabled || !!parent?.disabled;
      const row = { event, eventsList, indexInList, parent, depth, disabled };
      rows.push(row);
      if (!event.folded && event.subEvents.events.length > 0) visit(event.subEvents, row, depth + 1);
    });
  };
  visit(root, null, 0);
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
