/** In pixels. */
const precision = 0.001;

const isEqual = (one: number, other: number) => Math.abs(one - other) < precision;

/**
 * Tells along one axis how far a floor carries its rider. Where events put an endless ground below him in each frame, it
 * moves exactly as he does: if it carried him too, both would get faster and faster.
 */
export class FloorWatch {
  /** How far the rider has got by himself in this frame. */
  walked = 0;
  private position = 0;
  private lastMoved = 0;
  /** How far both have moved, when that was the same in the last frame. */
  private lastMatch: number | null = null;
  private isFollowing = false;

  /** Once a frame: where the rider is, and how far his floor has moved since the last call. Null while he has none. */
  update(position: number, floorMoved: number | null): void {
    // A camera between the two can delay the floor by a frame.
    const moves = [position - this.position, this.lastMoved];
    this.position = position;
    this.lastMoved = moves[0]!;
    const { lastMatch } = this;
    this.lastMatch = null;
    // While he stands, a lift moves as far as he does.
    if (floorMoved === null || this.walked === 0) return;
    if (!moves.some((moved) => isEqual(moved, floorMoved))) this.isFollowing = false;
    else {
      // A lift can be as fast as he is, but doesn't change its speed with him.
      if (lastMatch !== null && !isEqual(lastMatch, floorMoved)) this.isFollowing = true;
      this.lastMatch = floorMoved;
    }
  }
  /** What leaps by the rider's size or more was put somewhere else. */
  getCarry(floorMoved: number, size: number): number {
    return this.isFollowing || Math.abs(floorMoved) >= size ? 0 : floorMoved;
  }
}
