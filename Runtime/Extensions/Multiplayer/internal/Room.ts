import type { Variable } from '@runtime/engine';

/** In characters, of all these variables together. Whoever owns them next has to tell of them, too. */
const mostShared = 2_000_000;
/** In milliseconds. Counting takes long when there is much. */
const countInterval = 1000;

/** What other players may put into variables, so that they can't fill the memory. */
export class Room {
  private left = 0;
  private countedAt = Number.NEGATIVE_INFINITY;

  /** Short values always find room, and those beyond `longest` never do. */
  constructor(
    private readonly longestShort: number,
    private readonly listVariables: () => Iterable<Variable>,
    private readonly longest = Number.POSITIVE_INFINITY,
  ) {}

  /** Gives a variable the value that its owner has sent. */
  follow(variable: Variable, value: unknown): void {
    const text = JSON.stringify(value);
    if (text.length > this.longest) return;
    const own = variable.toJson();
    // An unchanged structure keeps its children, which events may hold.
    if (own === text) return;
    if (text.length <= this.longestShort || this.take(text.length - own.length)) variable.fromObject(value);
  }
  private take(length: number): boolean {
    if (length <= 0) return true;
    const now = performance.now();
    if (length > this.left && now - this.countedAt > countInterval) {
      this.countedAt = now;
      this.left = mostShared;
      for (const variable of this.listVariables()) this.left -= variable.toJson().length;
    }
    if (length > this.left) return false;
    this.left -= length;
    return true;
  }
}
