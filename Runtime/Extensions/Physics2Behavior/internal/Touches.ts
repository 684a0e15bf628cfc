export type TouchPhase = 'touching' | 'started' | 'stopped';
export interface Direction {
  readonly x: number;
  readonly y: number;
}

interface Touch {
  /** To the other one. Unknown after a load, until the next step. */
  direction?: Direction;
  /** Bodies that are only near each other hit with the first push, until events lead one of them away. */
  state: 'near' | 'hit' | 'left';
  /** The number of the frame in which they have hit. Events that then steer one away still see the hit until the next one. */
  hitIn?: number;
  /**
   * The same for those that events had led away, or may have moved into each other and seen there: they see it on only if they
   * have seen it before they steer.
   */
  hitAgainIn?: number;
}

/** What one body touches. Events see the changes of a frame for the whole of that frame. */
export class Touches<Other> {
  private readonly current = new Map<Other, Touch>();
  private readonly ended = new Map<Other, Touch>();
  /** Since the last `publish`. */
  private began = new Map<Other, Touch>();
  private started: ReadonlyMap<Other, Touch> = new Map();
  private stopped: readonly Other[] = [];

  /** `direction` points to the other one. */
  begin(other: Other, direction: Direction): void {
    // A tile map touches others with several of its shapes. A shape that is made anew loses and finds its contacts at once.
    const known = this.get(other);
    const touch: Touch = known ?? { state: 'near' };
    if (!touch.direction) touch.state = 'near';
    touch.direction = direction;
    this.current.set(other, touch);
    this.ended.delete(other);
    if (!known) this.began.set(other, touch);
  }
  end(other: Other): void {
    const touch = this.current.get(other);
    if (!touch) return;
    this.current.delete(other);
    this.ended.set(other, touch);
  }
  /** A loaded game finds its contacts in the next step: what touched when it was saved doesn't start again. */
  restore(other: Other): void {
    this.ended.set(other, { state: 'hit' });
  }
  /**
   * Without a step, what has ended may still be found again. So may what comes back to this one. Returns whether the next call
   * has anything to do.
   */
  publish(hasStepped: boolean, isComingBack: (other: Other, direction: Direction) => boolean): boolean {
    const stopped: Other[] = [];
    if (hasStepped)
      for (const [other, { direction }] of this.ended) {
        if (direction && isComingBack(other, direction)) continue;
        stopped.push(other);
        this.ended.delete(other);
      }
    [this.started, this.stopped, this.began] = [this.began, stopped, new Map()];
    return this.started.size + this.stopped.length + this.ended.size > 0;
  }

  /** How it touches another one, or has just touched it. */
  get(other: Other): Touch | undefined {
    return this.current.get(other) ?? this.ended.get(other);
  }
  /**
   * What bounced off within the frame counts as touching too. So does what a body lost since then: events may have
   * given it a new shape, which finds its contacts in the next step.
   */
  find(phase: TouchPhase): readonly Other[] {
    if (phase === 'stopped') return this.stopped;
    if (phase === 'started') return [...this.started.keys()];
    return [...this.current.keys(), ...this.ended.keys(), ...this.started.keys()];
  }
  findHit(): Other[] {
    const isHit = ([, touch]: [Other, Touch]) => touch.state === 'hit';
    return [...this.current, ...this.ended, ...this.started].filter(isHit).map(([other]) => other);
  }
}
