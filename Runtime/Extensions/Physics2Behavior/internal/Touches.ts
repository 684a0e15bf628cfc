export type TouchPhase = 'touching' | 'started' | 'stopped';

/** What one body touches. Events see the changes of a frame for the whole of that frame. */
export class Touches<Other> {
  private readonly current = new Set<Other>();
  /** Since the last `publish`. */
  private began: Other[] = [];
  /** With whether that was before the last step. */
  private readonly ended = new Map<Other, boolean>();
  private started: readonly Other[] = [];
  private stopped: readonly Other[] = [];

  begin(other: Other): void {
    this.current.add(other);
    // A shape that is made anew loses and finds its contacts at once.
    if (!this.ended.delete(other)) this.began.push(other);
  }
  end(other: Other): void {
    if (this.current.delete(other)) this.ended.set(other, false);
  }
  /** A loaded game finds its contacts in the next step: what touched when it was saved doesn't start again. */
  restore(other: Other): void {
    this.ended.set(other, false);
  }
  /**
   * Without a step, what has ended may still be found again. So may what is pressed against this one, in the next step.
   * Returns whether the next call has anything to do.
   */
  publish(hasStepped: boolean, isPressed: (other: Other) => boolean): boolean {
    const stopped: Other[] = [];
    if (hasStepped)
      for (const [other, isOld] of this.ended)
        if (isOld || !isPressed(other)) {
          stopped.push(other);
          this.ended.delete(other);
        } else this.ended.set(other, true);
    [this.started, this.stopped, this.began] = [this.began, stopped, []];
    return this.started.length + this.stopped.length + this.ended.size > 0;
  }

  /**
   * What bounced off within the frame counts as touching too. So does what a body lost since then: events may have
   * given it a new shape, which finds its contacts in the next step.
   */
  find(phase: TouchPhase): readonly Other[] {
    return phase === 'touching' ? [...this.current, ...this.ended.keys(), ...this.started] : this[phase];
  }
}
