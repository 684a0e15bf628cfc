/** In characters, for each message. Up to this length, all that changes together arrives together. */
const mostTaken = 200_000;

/**
 * Long values take turns: to look at all of them for each message, and to repeat them, would hold up the game and what
 * else there is to tell.
 */
export class Turns {
  /** They have had their turn, and wait until all others have had theirs. */
  private readonly served = new Set<object>();
  private isAnyWaiting = false;
  private left = 0;

  beginMessage(): void {
    if (!this.isAnyWaiting) this.served.clear();
    this.isAnyWaiting = false;
    // A value that is longer than that delays the next ones.
    this.left = Math.min(mostTaken, this.left + mostTaken);
  }
  take(value: object, length: number): boolean {
    if (this.served.has(value)) return false;
    if (this.left <= 0) {
      this.isAnyWaiting = true;
      return false;
    }
    this.served.add(value);
    this.left -= length;
    return true;
  }
}
