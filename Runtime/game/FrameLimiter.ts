/** How much earlier a frame may come: screens are never exactly on time. */
const tolerance = 2;

/** Caps the frame rate of a game, whatever the refresh rate of the screen. Times in milliseconds. */
export class FrameLimiter {
  private nextTime = 0;

  /** Whether the game steps in this animation frame. */
  isDue(time: number, mostPerSecond: number): boolean {
    if (mostPerSecond <= 0) return true;
    if (time < this.nextTime - tolerance) return false;
    // On average the rate is right. What a slow computer missed isn't made up for.
    this.nextTime = Math.max(this.nextTime + 1000 / mostPerSecond, time);
    return true;
  }
}
