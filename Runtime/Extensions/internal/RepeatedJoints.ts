/**
 * Events that run in each frame add the same joints again and again, while the places and lengths that they compute
 * change. What they added between two objects in the last frame, too, is there already.
 */
export class RepeatedJoints<Joint> {
  private lastFrame: Joint[] = [];
  private thisFrame: Joint[] = [];

  beginFrame(): void {
    this.lastFrame = this.thisFrame;
    this.thisFrame = [];
  }
  /** The order within the frame tells two joints between the same objects apart. */
  find(isAlike: (known: Joint) => boolean): Joint | undefined {
    const index = this.lastFrame.findIndex(isAlike);
    return index < 0 ? undefined : this.lastFrame.splice(index, 1)[0];
  }
  /** To call with each joint that events ask for. */
  note(joint: Joint): void {
    this.thisFrame.push(joint);
  }
}
