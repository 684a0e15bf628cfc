import type { Container, Filter } from 'pixi.js';
import { type Effect, type EffectList, reportError } from '../engine';
import type { PixiGameRenderer } from './PixiGameRenderer';

/** The filter that renders an effect. */
export interface RunningFilter {
  readonly filter: Filter;
  /** Applies the parameters: at the start, and whenever one changed. */
  apply(effect: Effect): void;
  /** For effects that move by themselves: the time of the frame, in seconds. */
  update?(seconds: number): void;
}

/** The filter factory of an effect type. The textures of its resource parameters come from the renderer. */
export type FilterMaker = (renderer: PixiGameRenderer) => RunningFilter;

const filterMakers = new Map<string, FilterMaker>();
/** Registers a filter for a full effect type: `Effects::Blur`. */
export function registerFilter(effectType: string, maker: FilterMaker): void {
  filterMakers.set(effectType, maker);
}

/** Keeps the filters of a container in sync with the effects of a layer or an object. */
export class FilterList {
  private version = -1;
  private running = new Map<Effect, RunningFilter>();

  constructor(
    private readonly renderer: PixiGameRenderer,
    private readonly container: Container,
    private readonly effects: EffectList,
  ) {}

  update(): void {
    if (this.effects.version !== this.version) this.follow();
    if (this.running.size === 0) return;
    const scene = this.renderer.game.getSceneStack().getCurrentScene();
    const seconds = (scene?.getElapsedTime() ?? 0) / 1000;
    for (const filter of this.running.values()) filter.update?.(seconds);
  }
  private follow(): void {
    this.version = this.effects.version;
    const running = new Map<Effect, RunningFilter>();
    for (const effect of this.effects.effects) {
      const filter = this.running.get(effect) ?? this.make(effect);
      if (!filter) continue;
      running.set(effect, filter);
      filter.apply(effect);
      filter.filter.enabled = effect.isEnabled;
    }
    for (const [effect, { filter }] of this.running) if (!running.has(effect)) filter.destroy();
    this.running = running;
    this.container.filters = [...running.values()].map(({ filter }) => filter);
  }
  private make(effect: Effect): RunningFilter | undefined {
    const maker = filterMakers.get(effect.type);
    // 3D effects belong to another renderer.
    if (!maker) {
      if (!effect.type.startsWith('Scene3D::'))
        reportError(`The effect "${effect.name}" isn't shown: its type ${effect.type} has no script.`);
      return undefined;
    }
    return maker(this.renderer);
  }
}
