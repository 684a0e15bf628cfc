/**
 * Tells along one axis how far a floor carries its rider. Where events put an endless ground below him in each frame, it
 * follows him: if it carried him too, both would get faster and faster.
 */
export class FloorWatch {
  /** How far the rider has got by himself in this frame. */
  walked = 0;
  private position = 0;
  private lastFrame = { moved: 0, walked: 0 };
  private isFollowing = false;

  /** Once a frame: where the rider is, and how far the floor has moved since the last call. */
  update(position: number, floorMoved: number): void {
    const frame = { moved: position - this.position, walked: this.walked };
    // A camera between the two can delay the floor by a frame.
    const frames = [frame, this.lastFrame];
    this.position = position;
    this.lastFrame = frame;
    // While he stands, a lift moves as far as he does.
    if (frames.some(({ walked }) => walked !== 0))
      this.isFollowing = frames.some(
        ({ moved, walked }) => Math.abs(moved - floorMoved) < Math.abs(walked) / 4,
      );
  }
  /** What leaps by the rider's size or more was put somewhere else. */
  getCarry(floorMoved: number, size: number): number {
    return this.isFollowing || Math.abs(floorMoved) >= size ? 0 : floorMoved;
  }
}
