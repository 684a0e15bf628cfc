/** A frame lasts a 60th of a second, at whichever pace it is played. */
export const frameMs = 1000 / 60;
/** How long frames may follow each other before the browser has to have its turn. */
const longestTurnMs = 12;
/** Without the player's eyes on it, a page hardly ever gets a turn. What is longer than this was no turn at all. */
const stallMs = 1000;

/** Gives the browser its turn. A page that nobody sees gets no frames, but messages. */
const takeTurn = (): Promise<void> =>
  new Promise((resolve) => {
    if (!document.hidden) {
      requestAnimationFrame(() => resolve());
      // Hidden right now, it would wait until somebody looks again.
      setTimeout(resolve, 100);
      return;
    }
    const channel = new MessageChannel();
    channel.port1.onmessage = () => {
      channel.port1.close();
      resolve();
    };
    channel.port2.postMessage(null);
  });

/** When frames are played: as fast as possible, or some times as fast as a player would see them. */
export class FramePace {
  private turnStart = performance.now();
  private nextFrame = this.turnStart;
  /** How long the browser didn't let the page run. */
  stalledMs = 0;

  constructor(private readonly speedFactor?: number) {}

  /** Gives whether a new picture can be seen. */
  async waitForFrame(): Promise<boolean> {
    let isNewTurn = false;
    while (!this.isDue()) {
      await this.yield();
      isNewTurn = true;
    }
    if (this.speedFactor) this.nextFrame += frameMs / this.speedFactor;
    return isNewTurn;
  }
  private isDue(): boolean {
    const now = performance.now();
    return now - this.turnStart < longestTurnMs && (!this.speedFactor || now >= this.nextFrame);
  }
  async yield(): Promise<void> {
    const before = performance.now();
    await takeTurn();
    this.turnStart = performance.now();
    const waited = this.turnStart - before;
    if (waited < stallMs) return;
    this.stalledMs += waited;
    this.nextFrame += waited;
  }
}
