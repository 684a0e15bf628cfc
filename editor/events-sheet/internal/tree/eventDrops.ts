import type { BaseEvent, EventsList } from '@core/library';
import { endOf, type InsertionPoint } from '../operations/events';
import { type EventsTreeNode, getEndOfBranch, isAtOrUnder } from './rows';

export interface PointerOverRows {
  /** The number of rows stands for anything below them. */
  rowIndex: number;
  isInUpperHalf: boolean;
  /** The indentation under the pointer: the depth of the rows whose left edge is there. */
  depth: number;
}

export interface EventDrop {
  point: InsertionPoint;
  /** The indicator is drawn above this row, indented by `depth`. */
  rowIndex: number;
  depth: number;
}

/** Where a dragged event would land. Below a row, the horizontal position chooses among the levels that end there. */
export function findEventDrop(
  root: EventsList,
  rows: readonly EventsTreeNode[],
  dragged: BaseEvent,
  pointer: PointerOverRows,
): EventDrop | null {
  let index = pointer.rowIndex;
  if (index >= rows.length) return { point: endOf(root), rowIndex: rows.length, depth: 0 };
  const isOverItself = isAtOrUnder(rows[index], dragged);
  // The dragged rows count as the lower half of the row above them.
  while (isAtOrUnder(rows[index], dragged)) index--;
  const row = rows[index];
  if (!row) return null;
  if (pointer.isInUpperHalf && !isOverItself)
    return {
      point: { eventsList: row.eventsList, index: row.indexInList },
      rowIndex: index,
      depth: row.depth,
    };
  if (pointer.depth > row.depth && row.event.canHaveSubEvents())
    return {
      point: { eventsList: row.event.getSubEvents(), index: 0 },
      rowIndex: index + 1,
      depth: row.depth + 1,
    };

  const endsItsList = ({ eventsList, indexInList }: EventsTreeNode) =>
    eventsList.events.slice(indexInList + 1, indexInList + 3).every((event) => event === dragged);
  let previous = row;
  while (previous.parent && pointer.depth < previous.depth && endsItsList(previous))
    previous = previous.parent;
  return {
    point: { eventsList: previous.eventsList, index: previous.indexInList + 1 },
    rowIndex: getEndOfBranch(rows, rows.lastIndexOf(previous, index)),
    depth: previous.depth,
  };
}
