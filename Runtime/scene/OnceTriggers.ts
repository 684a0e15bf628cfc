/**
 * Remembers when each "trigger once" was last asked. It is asked only when the conditions before it are true, so
 * one that was asked in the frame before has been true since then.
 */
export class OnceTriggers {
  private readonly lastFrames = new Map<number, number>();

  trigger(id: number, frame: number): boolean {
    const last = this.lastFrames.get(id);
    this.lastFrames.set(id, frame);
    return last === undefined || last < frame - 1;
  }
}
