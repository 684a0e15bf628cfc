import type { Bounded } from './SpatialGrid';

/**
 * How many columns there are, and how many rows. Beyond the last one, the first follows again: items that only share a strip
 * because of that are told apart by their boxes.
 */
const stripCount = 64;

/** The columns or the rows of a grid, with one bit in each for every item. */
class Strips {
  private readonly bits: Int32Array;

  constructor(
    private readonly size: number,
    private readonly wordCount: number,
  ) {
    this.bits = new Int32Array(stripCount * wordCount);
  }
  getFirst(from: number): number {
    return Math.floor(from / this.size) & (stripCount - 1);
  }
  getCount(from: number, to: number): number {
    return Math.min(stripCount, Math.floor(to / this.size) - Math.floor(from / this.size) + 1);
  }
  add(index: number, from: number, to: number): void {
    const first = this.getFirst(from);
    const count = this.getCount(from, to);
    for (let i = 0; i < count; i++)
      this.bits[((first + i) % stripCount) * this.wordCount + (index >> 5)]! |= 1 << (index & 31);
  }
  remove(index: number): void {
    for (let at = index >> 5; at < this.bits.length; at += this.wordCount)
      this.bits[at]! &= ~(1 << (index & 31));
  }
  /** Which of 32 items are in some of the strips. */
  read(word: number, first: number, count: number): number {
    let found = 0;
    for (let i = 0; i < count; i++) found |= this.bits[((first + i) % stripCount) * this.wordCount + word]!;
    return found;
  }
}

/** For items that move between the queries, which find them in the order of their list. */
export class MovingGrid<T extends Bounded> {
  private readonly indexes = new Map<T, number>();
  private readonly wordCount: number;
  private readonly columns: Strips;
  private readonly rows: Strips;

  constructor(private readonly items: readonly T[]) {
    let sizes = 0;
    for (const item of items) sizes += item.getRight() - item.getLeft() + item.getBottom() - item.getTop();
    const meanSize = sizes / 2 / items.length;
    const stripSize = Number.isFinite(meanSize) ? Math.max(1, meanSize) : 64;
    this.wordCount = Math.ceil(items.length / 32);
    this.columns = new Strips(stripSize, this.wordCount);
    this.rows = new Strips(stripSize, this.wordCount);
    for (const [index, item] of items.entries()) {
      this.indexes.set(item, index);
      this.add(item, index);
    }
  }
  private add(item: T, index: number): void {
    this.columns.add(index, item.getLeft(), item.getRight());
    this.rows.add(index, item.getTop(), item.getBottom());
  }
  /** To call when something has moved that may be an item. */
  update(item: T): void {
    const index = this.indexes.get(item);
    if (index === undefined) return;
    this.columns.remove(index);
    this.rows.remove(index);
    this.add(item, index);
  }

  /** The items whose box overlaps an area. */
  *search(left: number, top: number, right: number, bottom: number): Generator<T> {
    const { columns, items, rows } = this;
    const [column, columnCount] = [columns.getFirst(left), columns.getCount(left, right)];
    const [row, rowCount] = [rows.getFirst(top), rows.getCount(top, bottom)];
    for (let word = 0; word < this.wordCount; word++) {
      let near = columns.read(word, column, columnCount);
      if (near !== 0) near &= rows.read(word, row, rowCount);
      for (; near !== 0; near &= near - 1) {
        const item = items[word * 32 + 31 - Math.clz32(near & -near)]!;
        const isFound =
          item.getLeft() < right &&
          item.getRight() > left &&
          item.getTop() < bottom &&
          item.getBottom() > top;
        if (isFound) yield item;
      }
    }
  }
}
