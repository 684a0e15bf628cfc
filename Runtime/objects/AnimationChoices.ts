/**
 * Events may always choose one animation, and another one while a key is pressed: the latter then goes on, since they chose
 * it in the previous frame of the scene, too. Once it has ended, they must also have chosen it after another one then:
 * "Strike has ended: Stand", then "Key pressed: Strike" strikes again. Any other that they choose begins anew, also the one
 * that was playing: "Stand", then "Shoot" shoots once more.
 */
export class AnimationChoices<Progress> {
  private frame = 0;
  /** Which animation events have chosen first in this frame. */
  private first = 0;
  /** When events last chose each animation, and when they last did so after another one. */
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
      this.frame = sceneFrame;
      this.first = index;
      this.left = null;
    }
    const lastFrames = hasEnded ? this.lastReturns : this.lastFrames;
    if (index !== playing && lastFrames[playing] === sceneFrame - 1)
      this.left ??= { index: playing, progress: getProgress() };
    this.lastFrames[index] = sceneFrame;
    if (index !== this.first) this.lastReturns[index] = sceneFrame;
    return this.left?.index === index ? this.left.progress : undefined;
  }
}
