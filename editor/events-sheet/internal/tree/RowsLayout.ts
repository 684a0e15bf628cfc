import type { BaseEvent } from '@core/library';

const lineHeight = 21;

/** Close enough that the scroll bar hardly moves when a row is measured. */
function estimateHeight({ conditions, actions }: BaseEvent): number {
  if (!conditions || !actions) return 2 * lineHeight;
  return (Math.max(conditions.instructions.length, actions.instructions.length) + 1.5) * lineHeight;
}

/**
 * The positions of rows whose heights are only known once they were shown. Heights belong to events and not to
 * indexes, and whatever changes above the viewport moves `top` along, so that what the user looks at stays in place.
 */
export class RowsLayout<Row extends { readonly event: BaseEvent }> {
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
    this.rows = rows;
    this.#offsets = new Float64Array(rows.length + 1);
    this.#computeOffsets(0);
    if (this.top === 0) return;
    // Follow the row that moved least: another one may have been dragged far away.
    let shift = Number.POSITIVE_INFINITY;
    rows.forEach(({ event }, index) => {
      const before = shown.get(event);
      if (before !== undefined && Math.abs(this.getOffset(index) - before) < Math.abs(shift))
        shift = this.getOffset(index) - before;
    });
    if (Number.isFinite(shift)) this.top = Math.max(0, this.top + shift);
  }

  /** Takes the heights of the rows from `start` on. */
  measure(start: number, heights: readonly number[]): void {
    const anchor = this.#findAnchor();
    const before = this.getOffset(anchor);
    let hasChanged = false;
    heights.forEach((height, index) => {
      const event = this.rows[start + index]?.event;
      if (!event || this.#heights.get(event) === height) return;
      this.#heights.set(event, height);
      hasChanged = true;
    });
    if (!hasChanged) return;
    this.#computeOffsets(start);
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

  #computeOffsets(start: number): void {
    for (let index = start; index < this.rows.length; index++) {
      const { event } = this.rows[index]!;
      this.#offsets[index + 1] = this.getOffset(index) + (this.#heights.get(event) ?? estimateHeight(event));
    }
  }
}
