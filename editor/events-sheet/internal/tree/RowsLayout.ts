import type { BaseEvent } from '@core/library';

interface EventRow {
  readonly event: BaseEvent;
}

const lineHeight = 21;

/** Close enough that the scroll bar hardly moves when a row is measured. */
function estimateHeight({ conditions, actions }: BaseEvent): number {
  if (!conditions || !actions) return 2 * lineHeight;
  return (Math.max(conditions.instructions.length, actions.instructions.length) + 1.5) * lineHeight;
}

/** How many rows two lists have in common at their start, and how many others at their end. */
function countCommonRows(one: readonly EventRow[], other: readonly EventRow[]) {
  const shortest = Math.min(one.length, other.length);
  let head = 0;
  let tail = 0;
  while (head < shortest && one[head]!.event === other[head]!.event) head++;
  while (
    head + tail < shortest &&
    one[one.length - 1 - tail]!.event === other[other.length - 1 - tail]!.event
  )
    tail++;
  return { head, tail };
}

/**
 * The positions of rows whose heights are only known once they were shown. Heights belong to events and not to
 * indexes, and whatever changes above the viewport moves `top` along, so that what the user looks at stays in place.
 */
export class RowsLayout<Row extends EventRow> {
  /** Where the viewport is, or has to be scrolled to. */
  top = 0;
  viewportHeight = 0;
  rows: readonly Row[] = [];
  #offsets = new Float64Array(1);
  readonly #heights = new WeakMap<BaseEvent, number>();

  /** The index may be the number of rows: that is the total height. */
  getOffset(index: number): number {
    return this.#offsets[index]!;
  }

  /** The row at a position; the first or the last one for a position outside. */
  getIndexAt(y: number): number {
    let [low, high] = [0, this.rows.length - 1];
    while (low < high) {
      const middle = (low + high + 1) >> 1;
      if (this.getOffset(middle) <= y) low = middle;
      else high = middle - 1;
    }
    return low;
  }

  /** The rows within `margin` pixels of the viewport, `end` excluded. */
  getRange(margin: number): { start: number; end: number } {
    // After a deletion, `top` is beyond the end until the browser has scrolled back.
    const top = Math.min(this.top, this.getOffset(this.rows.length) - this.viewportHeight);
    return {
      start: this.getIndexAt(top - margin),
      end: Math.min(this.rows.length, this.getIndexAt(Math.max(0, top) + this.viewportHeight + margin) + 1),
    };
  }

  setRows(rows: readonly Row[]): void {
    if (rows === this.rows) return;
    const { start, end } = this.getRange(0);
    const shown = new Map(
      this.rows.slice(start, end).map(({ event }, index) => [event, this.getOffset(start + index)]),
    );
    // An edit leaves most rows alone: only those between the common head and tail are laid out again.
    const [oldRows, oldOffsets] = [this.rows, this.#offsets];
    const { head, tail } = countCommonRows(oldRows, rows);
    const [oldTailStart, tailStart] = [oldRows.length - tail, rows.length - tail];
    this.rows = rows;
    this.#offsets = new Float64Array(rows.length + 1);
    this.#offsets.set(oldOffsets.subarray(0, head + 1));
    this.#offsets.set(oldOffsets.subarray(oldTailStart + 1), tailStart + 1);
    this.#layOut(head, tailStart, oldOffsets[oldTailStart]!);
    if (this.top === 0 || start < head) return;

    // Follow the row that moved least: another one may have been dragged far away.
    let shift =
      end > oldTailStart ? this.getOffset(tailStart) - oldOffsets[oldTailStart]! : Number.POSITIVE_INFINITY;
    for (let index = head; index < tailStart; index++) {
      const before = shown.get(rows[index]!.event);
      if (before !== undefined && Math.abs(this.getOffset(index) - before) < Math.abs(shift))
        shift = this.getOffset(index) - before;
    }
    if (Number.isFinite(shift)) this.top = Math.max(0, this.top + shift);
  }

  /** Takes the heights of the rows from `start` on. */
  measure(start: number, heights: readonly number[]): void {
    const anchor = this.#findAnchor();
    const before = this.getOffset(anchor);
    const end = Math.min(start + heights.length, this.rows.length);
    for (let index = start; index < end; index++)
      this.#heights.set(this.rows[index]!.event, heights[index - start]!);
    this.#layOut(start, end, this.getOffset(end));
    if (this.top > 0) this.top = Math.max(0, this.top + this.getOffset(anchor) - before);
  }

  /** The first row in view that the user may have seen before: scrolling up brings in rows that were only estimated. */
  #findAnchor(): number {
    const { start, end } = this.getRange(0);
    return (
      start +
      Math.max(
        0,
        this.rows.slice(start, end).findIndex(({ event }) => this.#heights.has(event)),
      )
    );
  }

  /** Places the rows from `start` to `end`, and shifts those after them, which began at `oldEndOffset`. */
  #layOut(start: number, end: number, oldEndOffset: number): void {
    const offsets = this.#offsets;
    for (let index = start; index < end; index++) {
      const { event } = this.rows[index]!;
      offsets[index + 1] = offsets[index]! + (this.#heights.get(event) ?? estimateHeight(event));
    }
    const shift = offsets[end]! - oldEndOffset;
    if (shift !== 0) for (let index = end + 1; index < offsets.length; index++) offsets[index]! += shift;
  }
}
