import { AnimationChoices } from '../AnimationChoices';
import type { Animation, Direction, Frame } from './animations';

const noDirection: Direction = { isLooping: false, secondsPerFrame: 0, frames: [] };

/** Which frame of its animations something shows, as time goes by. */
export class SpriteAnimator {
  static readonly notSaved: readonly string[] = ['animations', 'direction', 'jumps', 'hasMoved', 'choices'];

  private animationIndex = 0;
  private directionIndex = 0;
  private frameIndex = 0;
  /** In the frame that is shown, in seconds. */
  private elapsedTime = 0;
  private isPaused = false;
  speedScale = 1;
  /** How often events have put it at another time, and whether it has moved on from there. */
  private jumps = 0;
  private hasMoved = false;
  private direction: Direction;
  private readonly choices = new AnimationChoices<object>();

  constructor(private animations: readonly Animation[]) {
    this.direction = this.findDirection();
  }

  /** Hot reload: the current animation and frame are kept if they still exist. */
  setAnimations(animations: readonly Animation[]): void {
    this.animations = animations;
    if (this.animationIndex >= animations.length) this.animationIndex = 0;
    this.followDirection();
  }
  onRestored(): void {
    this.setAnimations(this.animations);
  }
  /** It can have fewer frames. */
  private followDirection(): void {
    this.direction = this.findDirection();
    this.frameIndex = Math.min(this.frameIndex, Math.max(0, this.direction.frames.length - 1));
  }
  private findDirection(): Direction {
    const directions = this.animations[this.animationIndex]?.directions ?? [];
    return directions[this.directionIndex] ?? directions[0] ?? noDirection;
  }

  getFrame(): Frame | null {
    return this.direction.frames[this.frameIndex] ?? null;
  }

  /** Returns whether another frame is shown now. */
  update(seconds: number): boolean {
    const { frames, isLooping, secondsPerFrame } = this.direction;
    if (this.isPaused || !this.isPlaying()) return false;
    this.elapsedTime += seconds * this.speedScale;
    this.hasMoved = true;
    if (secondsPerFrame <= 0 || this.elapsedTime < secondsPerFrame) return false;
    const before = this.frameIndex;
    const passed = Math.floor(this.elapsedTime / secondsPerFrame);
    const next = before + passed;
    if (isLooping) this.frameIndex = next % frames.length;
    else this.frameIndex = Math.min(next, frames.length - 1);
    // Time stops at the end, so that a change of speed or frame starts from there.
    this.elapsedTime =
      !isLooping && next >= frames.length ? secondsPerFrame : this.elapsedTime % secondsPerFrame;
    return this.frameIndex !== before;
  }

  getAnimationIndex(): number {
    return this.animationIndex;
  }
  getAnimationName(): string {
    return this.animations[this.animationIndex]?.name ?? '';
  }
  /** An index or name without an animation changes nothing. Returns whether something changed. */
  setAnimationIndex(index: number, sceneFrame = 0): boolean {
    const position = Math.floor(index);
    if (!this.animations[position]) return false;
    const progress = this.choices.choose(position, sceneFrame, this.animationIndex, this.hasEnded(), () =>
      this.getProgress(),
    );
    if (position === this.animationIndex) return false;
    this.animationIndex = position;
    if (progress) Object.assign(this, progress);
    else this.restart();
    this.followDirection();
    return true;
  }
  private getProgress() {
    const { frameIndex, elapsedTime, jumps, hasMoved } = this;
    return { frameIndex, elapsedTime, jumps, hasMoved };
  }
  setAnimationName(name: string, sceneFrame?: number): boolean {
    const position = name === '' ? -1 : this.animations.findIndex((animation) => animation.name === name);
    return position >= 0 && this.setAnimationIndex(position, sceneFrame);
  }

  hasDirections(): boolean {
    return this.animations[this.animationIndex]?.hasDirections ?? false;
  }
  /** By the angle, in steps of 45 degrees. Returns whether another one is shown now. */
  turn(angle: number): boolean {
    const index = Math.round((((angle % 360) + 360) % 360) / 45) % 8;
    if (index === this.directionIndex) return false;
    this.directionIndex = index;
    this.followDirection();
    return true;
  }

  pause(): void {
    this.isPaused = true;
  }
  resume(): void {
    this.isPaused = false;
  }
  wasPaused(): boolean {
    return this.isPaused;
  }
  restart(): void {
    this.jump(0, 0);
  }
  private jump(frameIndex: number, elapsedTime: number): void {
    this.frameIndex = frameIndex;
    this.elapsedTime = elapsedTime;
    this.jumps++;
    this.hasMoved = false;
  }
  getTimelessState(): unknown {
    const { animationIndex, directionIndex, isPaused, speedScale } = this;
    // Events may put it at the same time in every frame.
    const time = this.hasMoved ? this.jumps : [this.frameIndex, this.elapsedTime];
    return [animationIndex, directionIndex, isPaused, speedScale, time];
  }
  /** Whether time changes anything. A single image also ends, unless it loops. */
  isPlaying(): boolean {
    const { frames, isLooping } = this.direction;
    return frames.length > 1 || !(isLooping || this.hasEnded());
  }
  /** An animation that loops never ends; any other has, once its last frame was seen for its time. */
  hasEnded(): boolean {
    const { frames, isLooping, secondsPerFrame } = this.direction;
    if (isLooping) return false;
    return (
      frames.length === 0 || (this.frameIndex === frames.length - 1 && this.elapsedTime >= secondsPerFrame)
    );
  }

  getFrameIndex(): number {
    return this.frameIndex;
  }
  getFramesCount(): number {
    return this.direction.frames.length;
  }
  setFrameIndex(index: number): boolean {
    const position = Math.floor(index);
    if (position === this.frameIndex || !this.direction.frames[position]) return false;
    this.jump(position, 0);
    return true;
  }
  /** In seconds, from the start of the animation. */
  getElapsedTime(): number {
    return this.frameIndex * this.direction.secondsPerFrame + this.elapsedTime;
  }
  setElapsedTime(seconds: number): boolean {
    const { frames, secondsPerFrame } = this.direction;
    if (secondsPerFrame <= 0 || frames.length === 0) return false;
    const before = this.frameIndex;
    const frame = Math.min(frames.length - 1, Math.max(0, Math.floor(seconds / secondsPerFrame)));
    this.jump(frame, Math.max(0, seconds - frame * secondsPerFrame));
    return frame !== before;
  }
  getDuration(): number {
    return this.direction.frames.length * this.direction.secondsPerFrame;
  }
}
