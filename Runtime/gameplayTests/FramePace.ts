/** A frame lasts a 60th of a second, at whichever pace it is played. */
export const frameMs = 1000 / 60;
/** How long frames may run before yielding to the browser. */
const longestTurnMs = 12;
/** At full speed, drawing would take most of the time: a few pictures are enough to follow the test. */
const drawEveryMs = 100;
/** A hidden page is throttled: a gap longer than this counts as suspended time. */
const stallMs = 1000;

/** Yields to the browser. A hidden page gets no animation frames, but does get messages. */
const takeTurn = (untilNextPicture: boolean): Promise<void> =>
  new Promise((resolve) => {
    if (untilNextPicture && !document.hidden) {
      requestAnimationFrame(() => resolve());
      // If the page is hidden now, the frame wouldn't come until it is visible again.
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

/** Schedules frames: as fast as possible, or at a multiple of real time. */
export class FramePace {
  private turnStart = performance.now();
  private nextFrame = this.turnStart;
  private nextDraw = 0;
  /** How long the browser didn't let the page run. */
  stalledMs = 0;

  constructor(private readonly speedFactor?: number) {}

  /** Returns whether the frame should be rendered. */
  async waitForFrame(): Promise<boolean> {
    let isNewTurn = false;
    while (!this.isDue()) {
      await this.yield(!!this.speedFactor);
      isNewTurn = true;
    }
    if (!this.speedFactor) return this.claimDraw();
    this.nextFrame += frameMs / this.speedFactor;
    return isNewTurn;
  }
  /** The pause only starts once the picture is shown, so that a slow graphics driver gets no backlog. */
  private claimDraw(): boolean {
    if (performance.now() < this.nextDraw) return false;
    this.nextDraw = Number.POSITIVE_INFINITY;
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        this.nextDraw = performance.now() + drawEveryMs;
      }),
    );
    return true;
  }
  private isDue(): boolean {
    const now = performance.now();
    return now - this.turnStart < longestTurnMs && (!this.speedFactor || now >= this.nextFrame);
  }
  /** What has passed while the game loaded isn't caught up. */
  restart(): void {
    this.nextFrame = Math.max(this.nextFrame, performance.now());
  }
  async yield(untilNextPicture = true): Promise<void> {
    const before = performance.now();
    await takeTurn(untilNextPicture);
    this.turnStart = performance.now();
    const waited = this.turnStart - before;
    if (waited < stallMs) return;
    this.stalledMs += waited;
    this.nextFrame += waited;
  }
}
