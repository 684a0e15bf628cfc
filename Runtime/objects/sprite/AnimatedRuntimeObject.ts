import {
  type AnimationData,
  getInstanceAnimation,
  type InstanceData,
  type ObjectData,
} from '@core/tables/savedFormat';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { RuntimeObject } from '../RuntimeObject';
import { readAnimations } from './animations';
import { SpriteAnimator } from './SpriteAnimator';

/** An object that plays animations made of images. */
export abstract class AnimatedRuntimeObject extends RuntimeObject {
  protected readonly animator: SpriteAnimator;

  constructor(
    container: InstanceContainer,
    data: ObjectData,
    instance?: InstanceData,
    animations: readonly AnimationData[] = [],
  ) {
    super(container, data, instance);
    this.animator = new SpriteAnimator(readAnimations(animations));
    this.animator.setAnimationIndex(getInstanceAnimation(instance));
  }

  protected override update(): void {
    this.noteFrame(this.animator.update(this.getElapsedTime() / 1000));
  }
  /** Another animation may have directions, of which the angle chooses one. */
  protected chooseDirection(): void {}

  private noteFrame(hasChanged: boolean): void {
    if (hasChanged) this.markResized();
  }
  getAnimationIndex(): number {
    return this.animator.getAnimationIndex();
  }
  setAnimationIndex(index: number): void {
    this.noteFrame(this.animator.setAnimationIndex(index, this.getScene().getFrameNumber()));
    this.chooseDirection();
  }
  getAnimationName(): string {
    return this.animator.getAnimationName();
  }
  setAnimationName(name: string): void {
    this.noteFrame(this.animator.setAnimationName(name, this.getScene().getFrameNumber()));
    this.chooseDirection();
  }
  pauseAnimation(): void {
    this.animator.pause();
  }
  resumeAnimation(): void {
    this.animator.resume();
  }
  isAnimationPaused(): boolean {
    return this.animator.wasPaused();
  }
  hasAnimationEnded(): boolean {
    return this.animator.hasEnded();
  }
  getAnimationSpeedScale(): number {
    return this.animator.speedScale;
  }
  setAnimationSpeedScale(scale: number): void {
    this.animator.speedScale = Math.max(0, scale);
  }
  getAnimationFrame(): number {
    return this.animator.getFrameIndex();
  }
  setAnimationFrame(frame: number): void {
    this.noteFrame(this.animator.setFrameIndex(frame));
  }
  getAnimationFrameCount(): number {
    return this.animator.getFramesCount();
  }
  getAnimationElapsedTime(): number {
    return this.animator.getElapsedTime();
  }
  setAnimationElapsedTime(seconds: number): void {
    this.noteFrame(this.animator.setElapsedTime(seconds));
  }
  getAnimationDuration(): number {
    return this.animator.getDuration();
  }
}
