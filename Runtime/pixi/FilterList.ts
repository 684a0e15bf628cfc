import type { Container, Filter } from 'pixi.js';
import { type Effect, guard, type Layer, type RuntimeObject, reportError } from '../engine';
import type { PixiGameRenderer } from './PixiGameRenderer';

/** What an effect is on the screen. */
export interface RunningFilter {
  /** Read after each `apply`. Effects that add views of their own, such as rain, have none. */
  readonly filter?: Filter;
  /** Takes over the parameters: at the start, and whenever one changed. */
  apply(effect: Effect): void;
  /** Called before each frame is drawn, with its duration in seconds. */
  update?(seconds: number): void;
  /** Frees what it made besides the filter. */
  destroy?(): void;
}

interface FilteredLayer {
  owner: Layer;
  view: Container;
  /** In the coordinates of the layer. */
  objects: Container;
  /** Now holds what covers the screen at this Z order. */
  getScreenParent(zOrder: number): Container;
}

/** What has the effects. */
export type FilterTarget = FilteredLayer | { owner: RuntimeObject; view: Container; objects?: undefined };

/** Makes the filter of an effect type. The images of its resource parameters come from the renderer. */
export type FilterMaker = (renderer: PixiGameRenderer, target: FilterTarget) => RunningFilter;

const filterMakers = new Map<string, FilterMaker>();
/** Lets events use a filter, by its full effect type: `Effects::Blur`. */
export function registerFilter(effectType: string, maker: FilterMaker): void {
  filterMakers.set(effectType, maker);
}

function destroy(running: RunningFilter): void {
  running.filter?.destroy();
  running.destroy?.();
}

/** In pixels, of all filters of a view: graphics cards refuse pictures that are much larger than the screen. */
const mostPadding = 500;

/** Keeps the filters of a view in step with the effects of a layer or an object. */
export class FilterList {
  private version = -1;
  private running = new Map<Effect, RunningFilter>();

  constructor(
    private readonly renderer: PixiGameRenderer,
    private readonly target: FilterTarget,
  ) {
    target.view.once('destroyed', () => this.running.forEach(destroy));
  }

  /** Without an effect that fails, the others are still drawn: other players can send anything as one. */
  update(): void {
    const { owner } = this.target;
    if (owner.effects.version !== this.version) this.follow();
    const seconds = this.renderer.game.isPaused() ? 0 : owner.getElapsedTime() / 1000;
    for (const filter of this.running.values())
      if (filter.update) guard('An effect failed', () => filter.update!(seconds));
  }
  private follow(): void {
    const { owner, view } = this.target;
    this.version = owner.effects.version;
    const running = new Map<Effect, RunningFilter>();
    let paddingLeft = mostPadding;
    for (const effect of owner.effects.effects)
      guard('An effect failed', () => {
        const filter = this.running.get(effect) ?? this.make(effect);
        if (!filter) return;
        // If it fails now, it is destroyed below.
        this.running.set(effect, filter);
        filter.apply(effect);
        if (filter.filter) {
          filter.filter.enabled = effect.isEnabled;
          filter.filter.padding = Math.min(filter.filter.padding, paddingLeft);
          paddingLeft -= filter.filter.padding;
        }
        running.set(effect, filter);
      });
    for (const [effect, filter] of this.running) if (!running.has(effect)) destroy(filter);
    this.running = running;
    view.filters = [...running.values()].flatMap(({ filter }) => filter ?? []);
  }
  private make(effect: Effect): RunningFilter | undefined {
    const maker = filterMakers.get(effect.type);
    // Effects in three dimensions belong to another renderer.
    if (!maker && !effect.type.startsWith('Scene3D::'))
      reportError(`The effect "${effect.name}" isn't shown: its type ${effect.type} has no script.`);
    return maker?.(this.renderer, this.target);
  }
}
