import { ConfiguredBehavior, clamp, readColor } from '@runtime/engine';
import { toRgb } from '@runtime/pixi';
import type { Container } from 'pixi.js';
import { changeLook, makeFillFilter } from './changeLook';
import { flashProperties } from './properties';

export class FlashBehavior extends ConfiguredBehavior(flashProperties) {
  private color = 0xffffff;
  private flashDuration = 0;
  private flashLeft = 0;
  private blinkLeft = 0;
  private blinkPhase = 0;
  private blinksPerSecond = 0;
  #fill: ReturnType<typeof makeFillFilter> | undefined;

  override doStepPreEvents(): void {
    const seconds = this.owner.getElapsedTime() / 1000;
    this.flashLeft = Math.max(0, this.flashLeft - seconds);
    this.blinkLeft = Math.max(0, this.blinkLeft - seconds);
    this.blinkPhase += seconds * this.blinksPerSecond;
  }
  override doStepPostEvents(): void {
    if (this.isFlashing()) changeLook(this.owner, (view) => this.fill(view));
    if (this.isBlinking() && this.blinkPhase % 1 < 0.5) changeLook(this.owner, (view) => this.fade(view));
  }
  private fill(view: Container): () => void {
    this.#fill ??= makeFillFilter();
    Object.assign(this.#fill.uniforms, { fill: toRgb(this.color), amount: this.flashAmount() });
    const filters = [...(view.filters ?? [])];
    view.filters = [this.#fill.filter, ...filters];
    return () => {
      view.filters = filters;
    };
  }
  private fade(view: Container): () => void {
    const { alpha } = view;
    view.alpha *= clamp(this.properties.blinkOpacity, 0, 1);
    return () => {
      view.alpha = alpha;
    };
  }
  override onDestroy(): void {
    this.#fill?.filter.destroy();
  }

  flash(color: string, duration: number): void {
    this.color = readColor(color);
    this.flashDuration = duration;
    this.flashLeft = duration;
  }
  blink(duration: number, blinksPerSecond: number): void {
    if (!this.isBlinking()) this.blinkPhase = 0;
    this.blinkLeft = duration;
    this.blinksPerSecond = Math.abs(blinksPerSecond);
  }
  stopFlash(): void {
    this.flashLeft = 0;
    this.blinkLeft = 0;
  }
  isFlashing(): boolean {
    return this.flashLeft > 0;
  }
  isBlinking(): boolean {
    return this.blinkLeft > 0;
  }
  /** Full for the first half, then fading. */
  flashAmount(): number {
    return this.isFlashing()
      ? clamp(this.properties.strength, 0, 1) * Math.min(1, (2 * this.flashLeft) / this.flashDuration)
      : 0;
  }
}
