import { ConfiguredBehavior, clamp } from '@runtime/engine';
import type { Container } from 'pixi.js';
import { changeLook } from './changeLook';
import { squashStretchProperties } from './properties';

export class SquashStretchBehavior extends ConfiguredBehavior(squashStretchProperties, 'bounciness') {
  /** How much larger it is at the start. */
  private amountX = 0;
  private amountY = 0;
  private duration = 0;
  private left = 0;

  override doStepPreEvents(): void {
    this.left = Math.max(0, this.left - this.owner.getElapsedTime() / 1000);
  }
  override doStepPostEvents(): void {
    if (this.isDeforming()) changeLook(this.owner, (view) => this.deform(view));
  }
  private deform(view: Container): () => void {
    const { owner } = this;
    const [position, scale] = [view.position.clone(), view.scale.clone()];
    // Views scale around the object's center: the pivot is moved back to where it was.
    const fixedY = { Bottom: owner.getHeight(), Top: 0 }[this.properties.pivot] ?? owner.getCenterY();
    const shift = (fixedY - owner.getCenterY()) * (1 - this.visualScaleY());
    view.scale.set(scale.x * this.visualScaleX(), scale.y * this.visualScaleY());
    view.position.set(
      position.x - Math.sin(view.rotation) * shift,
      position.y + Math.cos(view.rotation) * shift,
    );
    return () => {
      view.position.copyFrom(position);
      view.scale.copyFrom(scale);
    };
  }

  private start(amountX: number, amountY: number, duration: number): void {
    Object.assign(this, { amountX, amountY, duration, left: duration });
  }
  /** From 1 to 0, swinging past 0 more often the bouncier it is. */
  private getSpring(): number {
    if (!this.isDeforming()) return 0;
    const part = 1 - this.left / this.duration;
    const bounciness = clamp(this.properties.bounciness, 0, 1);
    return (1 - part) ** (2.2 - bounciness) * Math.cos(part * Math.PI * 5 * bounciness);
  }

  squash(amount: number, duration: number): void {
    this.start(amount, -amount, duration);
  }
  stretch(amount: number, duration: number): void {
    this.start(1 / Math.max(0.05, 1 + amount) - 1, amount, duration);
  }
  bounce(amount: number, duration: number): void {
    this.start(amount, amount, duration);
  }
  stopSquash(): void {
    this.left = 0;
  }
  setBounciness(bounciness: number): void {
    this.properties.bounciness = bounciness;
  }
  isDeforming(): boolean {
    return this.left > 0;
  }
  visualScaleX(): number {
    return Math.max(0.05, 1 + this.amountX * this.getSpring());
  }
  visualScaleY(): number {
    return Math.max(0.05, 1 + this.amountY * this.getSpring());
  }
}
