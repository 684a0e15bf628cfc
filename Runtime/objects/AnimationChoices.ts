/**
 * Events may always choose one animation, and another one while a key is pressed: the latter then goes on, since they chose
 * it in the previous frame of the scene, too. If it has only just ended, they must also have chosen it after another one
 * then: "Strike has ended: Stand", then "Key pressed: Strike" strikes again. Any other that they choose begins anew, also
 * the one that was playing: "Stand", then "Shoot" shoots once more.
 */
export class AnimationChoices<Progress> {
  private frame = 0;
  /** Whether the animation that was playing before this frame goes on when events return to it. */
  private isGoingOn = false;
  /** When events last chose each animation, and when they last did so after another one or after its end. */
  private readonly lastFrames: number[] = [];
  private readonly lastReturns: number[] = [];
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
      const lastFrames = hasEnded ? this.lastReturns : this.lastFrames;
      this.isGoingOn = lastFrames[playing] === sceneFrame - 1;
      this.frame = sceneFrame;
      this.left = null;
    }
    if (this.isGoingOn && index !== playing) this.left ??= { index: playing, progress: getProgress() };
    this.lastFrames[index] = sceneFrame;
    if (index !== playing || hasEnded) this.lastReturns[index] = sceneFrame;
    return this.left?.index === index ? this.left.progress : undefined;
  }
}
