/** An item with a bounding box. */
export interface Bounded {
  getLeft(): number;
  getTop(): number;
  getRight(): number;
  getBottom(): number;
}

/** An item that would cover more cells than this is kept apart and tested on every query. */
const mostCellsOfItem = 64;

/**
 * A uniform grid for broad-phase queries. Built once for a list whose items then don't move; building and querying take
 * linear time, not quadratic.
 */
export class SpatialGrid<T extends Bounded> {
  private readonly boxes: Float64Array;
  private readonly large: number[] = [];
  private readonly cellStarts: Int32Array;
  private readonly cellItems: Int32Array;
  private readonly left: number;
  private readonly top: number;
  private readonly columns: number;
  private readonly rows: number;
  private readonly cellSize: number;
  /** The last query that found each item: an item in several cells is reported once. */
  private readonly foundBy: Int32Array;
  private question = 0;

  constructor(private readonly items: readonly T[]) {
    const count = items.length;
    this.boxes = new Float64Array(count * 4);
    this.foundBy = new Int32Array(count);
    let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
    let sizes = 0;
    for (let i = 0; i < count; i++) {
      const item = items[i]!;
      const [itemLeft, itemTop, itemRight, itemBottom] = [
        item.getLeft(),
        item.getTop(),
        item.getRight(),
        item.getBottom(),
      ];
      this.boxes.set([itemLeft, itemTop, itemRight, itemBottom], i * 4);
      // An item at a non-finite position must not stretch the grid.
      if (!Number.isFinite(itemLeft + itemTop + itemRight + itemBottom)) continue;
      left = Math.min(left, itemLeft);
      top = Math.min(top, itemTop);
      right = Math.max(right, itemRight);
      bottom = Math.max(bottom, itemBottom);
      sizes += itemRight - itemLeft + itemBottom - itemTop;
    }
    const isEmpty = left > right;
    this.left = isEmpty ? 0 : left;
    this.top = isEmpty ? 0 : top;
    const width = isEmpty ? 0 : right - left;
    const height = isEmpty ? 0 : bottom - top;
    // Cells about as large as the items, but not many more of them than there are items.
    this.cellSize = Math.max(sizes / (count || 1), Math.sqrt((width * height) / (count * 4 || 1)), 1);
    this.columns = Math.min(4096, Math.floor(width / this.cellSize) + 1);
    this.rows = Math.min(4096, Math.floor(height / this.cellSize) + 1);

    this.cellStarts = new Int32Array(this.columns * this.rows + 1);
    this.forEachCellOfItem((cell) => {
      this.cellStarts[cell + 1]!++;
    });
    for (let cell = 1; cell < this.cellStarts.length; cell++)
      this.cellStarts[cell]! += this.cellStarts[cell - 1]!;
    const next = this.cellStarts.slice();
    this.cellItems = new Int32Array(this.cellStarts.at(-1)!);
    this.large.length = 0;
    this.forEachCellOfItem((cell, item) => {
      this.cellItems[next[cell]!++] = item;
    });
  }

  private columnAt(x: number): number {
    return Math.min(this.columns - 1, Math.max(0, Math.floor((x - this.left) / this.cellSize)));
  }
  private rowAt(y: number): number {
    return Math.min(this.rows - 1, Math.max(0, Math.floor((y - this.top) / this.cellSize)));
  }

  private forEachCellOfItem(visit: (cell: number, item: number) => void): void {
    const { boxes } = this;
    for (let item = 0; item < this.items.length; item++) {
      const firstColumn = this.columnAt(boxes[item * 4]!);
      const lastColumn = this.columnAt(boxes[item * 4 + 2]!);
      const firstRow = this.rowAt(boxes[item * 4 + 1]!);
      const lastRow = this.rowAt(boxes[item * 4 + 3]!);
      if ((lastColumn - firstColumn + 1) * (lastRow - firstRow + 1) > mostCellsOfItem) {
        this.large.push(item);
        continue;
      }
      for (let row = firstRow; row <= lastRow; row++)
        for (let column = firstColumn; column <= lastColumn; column++)
          visit(row * this.columns + column, item);
    }
  }

  /** Calls back with each item whose box overlaps the given one, until the callback returns true. */
  search(
    left: number,
    top: number,
    right: number,
    bottom: number,
    visit: (item: T, index: number) => boolean,
  ): boolean {
    const { boxes, cellItems, cellStarts, foundBy } = this;
    const question = ++this.question;
    const look = (item: number) => {
      if (foundBy[item] === question) return false;
      foundBy[item] = question;
      const box = item * 4;
      const isNear =
        boxes[box]! < right && boxes[box + 2]! > left && boxes[box + 1]! < bottom && boxes[box + 3]! > top;
      return isNear && visit(this.items[item]!, item);
    };
    for (const item of this.large) if (look(item)) return true;
    const lastColumn = this.columnAt(right);
    const lastRow = this.rowAt(bottom);
    for (let row = this.rowAt(top); row <= lastRow; row++)
      for (let column = this.columnAt(left); column <= lastColumn; column++) {
        const cell = row * this.columns + column;
        for (let at = cellStarts[cell]!; at < cellStarts[cell + 1]!; at++)
          if (look(cellItems[at]!)) return true;
      }
    return false;
  }
}
