/**
 * Events may always choose one animation, and another one while a key is pressed: the latter then goes on, since they chose
 * both in the previous frame of the scene, too. Any other that they choose begins anew, also the one that was playing:
 * "Stand", then "Shoot" shoots once more.
 */
export class AnimationChoices<Progress> {
  private frame = 0;
  /** When events last chose each animation. */
  private readonly lastFrames: number[] = [];
  private left: { index: number; progress: Progress } | null = null;

  /**
   * To call for each choice, also of the animation that is playing. Returns the progress with which the chosen one goes
   * on; undefined if it begins anew.
   */
  choose(
    index: number,
    sceneFrame: number,
    playing: number,
    getProgress: () => Progress,
  ): Progress | undefined {
    if (sceneFrame !== this.frame) this.left = null;
    this.frame = sceneFrame;
    const wasChosenBefore = this.lastFrames[index] === sceneFrame - 1;
    this.lastFrames[index] = sceneFrame;
    if (wasChosenBefore && index !== playing) this.left ??= { index: playing, progress: getProgress() };
    return this.left?.index === index ? this.left.progress : undefined;
  }
}
