/**
 * When events choose several animations in a frame, only the last one counts: the one that was playing goes on if they come
 * back to it. They may always choose "Stand", and then "Run" while a key is pressed.
 *
 * It begins anew if they had chosen none in the previous frame: "Stand", then "Shoot" in a single event shoots once more. The
 * same holds when it has just ended: "Strike has ended: Stand", then "Key pressed: Strike" strikes again.
 */
export class AnimationChoices<Progress> {
  /** In which events last chose one. */
  private frame = 0;
  /** Whether they came back to an animation in that frame, or chose one that had ended: it then stays at its end. */
  private staysAtEnd = false;
  private isGoingOn = false;
  private left: { index: number; progress: Progress } | null = null;

  /**
   * To call for each choice, also of the animation that is playing. Returns the progress with which the chosen one goes
   * on; undefined if it begins anew.
   */
  choose(
    index: number,
    sceneFrame: number,
    playing: number,
    hasEnded: boolean,
    getProgress: () => Progress,
  ): Progress | undefined {
    if (sceneFrame !== this.frame) {
      this.isGoingOn = this.frame === sceneFrame - 1 && (!hasEnded || this.staysAtEnd);
      this.frame = sceneFrame;
      this.staysAtEnd = false;
      this.left = null;
    }
    if (this.isGoingOn && index !== playing) this.left ??= { index: playing, progress: getProgress() };
    this.staysAtEnd ||= index !== playing || hasEnded;
    return this.left?.index === index ? this.left.progress : undefined;
  }
}
