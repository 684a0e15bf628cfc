export type TouchPhase = 'touching' | 'started' | 'stopped';

/** What one body touches. Events see the changes of a frame for the whole of that frame. */
export class Touches<Other> {
  private readonly current = new Set<Other>();
  /** Since the last `publish`. */
  private began: Other[] = [];
  private readonly ended = new Set<Other>();
  private started: readonly Other[] = [];
  private stopped: readonly Other[] = [];

  begin(other: Other): void {
    this.current.add(other);
    // A shape that is made anew loses and finds its contacts at once.
    if (!this.ended.delete(other)) this.began.push(other);
  }
  end(other: Other): void {
    if (this.current.delete(other)) this.ended.add(other);
  }
  /** A loaded game finds its contacts in the next step: what touched when it was saved doesn't start again. */
  restore(other: Other): void {
    this.ended.add(other);
  }
  /** Without a step, what has ended may still be found again. Returns whether the next call has anything to do. */
  publish(hasStepped: boolean): boolean {
    [this.started, this.stopped, this.began] = [this.began, hasStepped ? [...this.ended] : [], []];
    if (hasStepped) this.ended.clear();
    return this.started.length + this.stopped.length + this.ended.size > 0;
  }

  /**
   * What bounced off within the frame counts as touching too. So does what a body lost since then: events may have
   * given it a new shape, which finds its contacts in the next step.
   */
  find(phase: TouchPhase): readonly Other[] {
    return phase === 'touching' ? [...this.current, ...this.ended, ...this.started] : this[phase];
  }
}
