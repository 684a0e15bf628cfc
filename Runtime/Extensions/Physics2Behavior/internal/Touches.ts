export type TouchPhase = 'touching' | 'started' | 'stopped';
export interface Direction {
  readonly x: number;
  readonly y: number;
}

/** What one body touches. Events see the changes of a frame for the whole of that frame. */
export class Touches<Other> {
  private readonly current = new Map<Other, Direction>();
  /** Since the last `publish`. */
  private began: Other[] = [];
  /** Those that have had their chance stop if the next step doesn't find them, either. */
  private readonly ended = new Map<Other, { direction?: Direction; hadChance: boolean }>();
  private started: readonly Other[] = [];
  private stopped: readonly Other[] = [];

  /** `direction` points to the other one. */
  begin(other: Other, direction: Direction): void {
    // A tile map touches others with several of its shapes.
    const isKnown = this.current.has(other);
    this.current.set(other, direction);
    // A shape that is made anew loses and finds its contacts at once.
    if (!this.ended.delete(other) && !isKnown) this.began.push(other);
  }
  end(other: Other): void {
    const direction = this.current.get(other);
    if (!direction) return;
    this.current.delete(other);
    this.ended.set(other, { direction, hadChance: false });
  }
  /** A loaded game finds its contacts in the next step: what touched when it was saved doesn't start again. */
  restore(other: Other): void {
    this.ended.set(other, { hadChance: true });
  }
  /**
   * Without a step, what has ended may still be found again. So may what is pushed against this one, in the next step.
   * Returns whether the next call has anything to do.
   */
  publish(hasStepped: boolean, isPushed: (other: Other, direction: Direction) => boolean): boolean {
    const stopped: Other[] = [];
    if (hasStepped)
      for (const [other, { direction, hadChance }] of this.ended)
        if (!hadChance && isPushed(other, direction!)) this.ended.set(other, { direction, hadChance: true });
        else {
          stopped.push(other);
          this.ended.delete(other);
        }
    [this.started, this.stopped, this.began] = [this.began, stopped, []];
    return this.started.length + this.stopped.length + this.ended.size > 0;
  }

  has(other: Other): boolean {
    return this.current.has(other);
  }
  /** To what it touches, or has just touched. */
  getDirection(other: Other): Direction | undefined {
    return this.current.get(other) ?? this.ended.get(other)?.direction;
  }
  /**
   * What bounced off within the frame counts as touching too. So does what a body lost since then: events may have
   * given it a new shape, which finds its contacts in the next step.
   */
  find(phase: TouchPhase): readonly Other[] {
    return phase === 'touching'
      ? [...this.current.keys(), ...this.ended.keys(), ...this.started]
      : this[phase];
  }
}
