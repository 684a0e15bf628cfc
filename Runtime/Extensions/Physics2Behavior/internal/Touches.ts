export type TouchPhase = 'touching' | 'started' | 'stopped';

/** What one body touches. Events see the changes of a frame for the whole of that frame. */
export class Touches<Other> {
  private readonly current = new Set<Other>();
  /** Since the last `publish`. */
  private began: Other[] = [];
  private ended: Other[] = [];
  private started: readonly Other[] = [];
  private stopped: readonly Other[] = [];

  begin(other: Other): void {
    this.current.add(other);
    // A shape that is made anew loses and finds its contacts at once.
    const index = this.ended.indexOf(other);
    if (index >= 0) this.ended.splice(index, 1);
    else this.began.push(other);
  }
  end(other: Other): void {
    if (this.current.delete(other)) this.ended.push(other);
  }
  /** Returns whether there is anything for the next call to clear. */
  publish(): boolean {
    [this.started, this.stopped, this.began, this.ended] = [this.began, this.ended, [], []];
    return this.started.length + this.stopped.length > 0;
  }

  /**
   * What bounced off within the frame counts as touching too. So does what a body lost since then: events may have
   * given it a new shape, which finds its contacts in the next step.
   */
  find(phase: TouchPhase): readonly Other[] {
    return phase === 'touching' ? [...this.current, ...this.ended, ...this.started] : this[phase];
  }
}
