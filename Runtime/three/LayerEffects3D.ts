import { type Effect, type EffectList, guard } from '../engine';
import type { ImagePass } from './LayerPicture';
import type { LayerRenderer3D } from './LayerRenderer3D';

/** The implementation of an effect in a 3D scene, while it is enabled. */
export interface RunningEffect3D {
  /** Applies the parameters: at the start, and whenever one changed. */
  apply(effect: Effect): void;
  /** Before each frame, for what depends on the camera. */
  update?(): void;
  /** Undoes all its changes to the scene. */
  remove(): void;
  /** A post-processing pass on the rendered layer. */
  readonly pass?: ImagePass;
  /** Renders something itself, so a layer that has it is never rendered in 2D only. */
  readonly isSeenAlone?: boolean;
}
export type Effect3DMaker = (layer: LayerRenderer3D) => RunningEffect3D;

const makers = new Map<string, Effect3DMaker>();
/** Registers an effect for a full type: `Scene3D::LinearFog`. */
export function registerEffect3D(effectType: string, maker: Effect3DMaker): void {
  makers.set(effectType, maker);
}

/** Keeps the 3D scene of a layer in sync with the effects of the layer. */
export class LayerEffects3D {
  private version = -1;
  private running = new Map<Effect, RunningEffect3D>();

  constructor(
    private readonly layer: LayerRenderer3D,
    private readonly effects: EffectList,
  ) {}

  /** Without an effect that fails, the others are still drawn. */
  follow(): void {
    if (this.effects.version === this.version) return;
    this.version = this.effects.version;
    const running = new Map<Effect, RunningEffect3D>();
    for (const effect of this.effects.effects) {
      if (!effect.isEnabled) continue;
      guard('An effect failed', () => {
        // 2D effects belong to the other renderer.
        const made = this.running.get(effect) ?? makers.get(effect.type)?.(this.layer);
        if (made) running.set(effect, made);
      });
    }
    for (const [effect, made] of this.running) if (!running.has(effect)) made.remove();
    this.running = running;
    for (const [effect, made] of running) guard('An effect failed', () => made.apply(effect));
  }
  update(): void {
    for (const effect of this.running.values())
      if (effect.update) guard('An effect failed', () => effect.update!());
  }
  isAnySeenAlone(): boolean {
    return [...this.running.values()].some(({ isSeenAlone }) => isSeenAlone);
  }
  /** In the order of the effects. */
  getPasses(): ImagePass[] {
    return [...this.running.values()].flatMap(({ pass }) => pass ?? []);
  }
  clear(): void {
    for (const effect of this.running.values()) effect.remove();
    this.running.clear();
  }
}
