/** A force, in pixels per second. Each 60th of a second scales it by `multiplier`: 0 is instant, 1 permanent. */
interface Force {
  x: number;
  y: number;
  multiplier: number;
}

/** The forces that move an object. */
export class Forces {
  private readonly forces: Force[] = [];
  x = 0;
  y = 0;

  static makeExample(): Forces {
    const forces = new Forces();
    forces.add(1, 1, 1);
    return forces;
  }

  add(x: number, y: number, multiplier: number): void {
    // Events add a permanent one in each frame in which a key is held, for example.
    const alike = this.forces.find((force) => force.multiplier === multiplier);
    if (alike) {
      alike.x += x;
      alike.y += y;
    } else this.forces.push({ x, y, multiplier });
    this.sum();
  }
  clear(): void {
    this.forces.length = 0;
    this.sum();
  }
  isEmpty(): boolean {
    return this.forces.length === 0;
  }
  /** Lets a frame pass. While the time stands still, only instant forces end. */
  fade(seconds: number): void {
    let kept = 0;
    for (const force of this.forces) {
      const part = force.multiplier > 0 ? force.multiplier ** (seconds * 60) : 0;
      force.x *= part;
      force.y *= part;
      if (Math.abs(force.x) + Math.abs(force.y) > 0.001) this.forces[kept++] = force;
    }
    if (kept === this.forces.length && this.forces.every(({ multiplier }) => multiplier === 1)) return;
    this.forces.length = kept;
    this.sum();
  }
  private sum(): void {
    this.x = 0;
    this.y = 0;
    for (const force of this.forces) {
      this.x += force.x;
      this.y += force.y;
    }
  }
}
