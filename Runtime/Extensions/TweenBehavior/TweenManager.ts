import { type Easing, getEasingFunction } from '@core/tables/easings';
import {
  addGameCompanion,
  evtTools,
  lerp,
  mixColors,
  type RuntimeGame,
  registerSavedClasses,
  type Variable,
} from '@runtime/engine';

export interface NewTween {
  /** The key of what it changes, in the setters of its host. */
  kind: string;
  /** One value, or two. */
  from: number[];
  to: number[];
  easing: string;
  /** In seconds. */
  duration: number;
  interpolation?: 'linear' | 'exponential' | 'color';
  /** Names of what is changed: an effect and its property. */
  names?: string[];
  variable?: Variable;
  /** Whose camera or effect it changes, and whose time it follows. */
  layer?: string;
  deletesOwner?: boolean;
}

/** Applies the tween's current value, or its two values. */
export type Setter<Target> = (target: Target, tween: Tween) => void;

/** How tweens act on what has them: a scene, or an object. */
export interface TweenHost<Target> {
  readonly setters: Readonly<Record<string, Setter<Target>>>;
  onFinished?(target: Target, tween: Tween): void;
}

/** One flat record, because thousands are read in each frame. */
export class Tween {
  state: 'playing' | 'paused' | 'finished' = 'playing';
  elapsed = 0;
  // Numbers from the start: V8 would otherwise allocate a new one for each change.
  value = 0;
  secondValue = 0;
  readonly duration: number;
  readonly from: number;
  readonly to: number;
  readonly isPair: boolean;
  readonly secondFrom: number;
  readonly secondTo: number;
  readonly interpolation: NewTween['interpolation'];
  /** Looked up at the first step, also after a load: saves hold no functions. */
  ease: Easing | undefined;
  set: Setter<never> | undefined;
  readonly kind: string;
  readonly easing: string;
  readonly names: readonly string[];
  readonly variable: Variable | undefined;
  readonly layer: string | undefined;
  readonly deletesOwner: boolean;

  constructor(tween: NewTween) {
    [this.from = 0, this.secondFrom = 0] = tween.from;
    [this.to = 0, this.secondTo = 0] = tween.to;
    this.isPair = tween.from.length > 1;
    this.value = this.from;
    this.secondValue = this.secondFrom;
    this.duration = tween.duration;
    this.interpolation = tween.interpolation ?? 'linear';
    this.kind = tween.kind;
    this.easing = tween.easing;
    this.names = tween.names ?? [];
    this.variable = tween.variable;
    this.layer = tween.layer;
    this.deletesOwner = tween.deletesOwner ?? false;
  }

  getProgress(): number {
    return this.duration > 0 ? Math.min(1, this.elapsed / this.duration) : 1;
  }
  interpolate(start: number, end: number, part: number): number {
    if (part === 1) return end;
    if (this.interpolation === 'color') return mixColors(start, end, part);
    // Exponential steps can't start at 0, reach it or cross it.
    return this.interpolation === 'exponential' && start * end > 0
      ? start * (end / start) ** part
      : start + (end - start) * part;
  }
}

export class TweenManager<Target extends { getGame(): RuntimeGame }> {
  static readonly notSaved = ['target', 'host', 'inOrder'];

  private readonly tweens = new Map<string, Tween>();
  /** The same, quicker to go through. Null after a change. */
  private inOrder: Tween[] | null = null;

  constructor(
    private readonly target: Target,
    private readonly host: TweenHost<Target>,
  ) {}

  /** Replaces the tween with the same identifier. */
  add(identifier: string, tween: NewTween): void {
    this.tweens.set(identifier, new Tween(tween));
    this.inOrder = null;
  }
  onRestored(): void {
    this.inOrder = null;
  }

  /** `getLayerSeconds` returns how long this frame lasts for tweens that follow the time of a layer. */
  step(seconds: number, getLayerSeconds?: (layer: string) => number): void {
    this.inOrder ??= [...this.tweens.values()];
    for (const tween of this.inOrder) {
      if (tween.state !== 'playing') continue;
      tween.elapsed += tween.layer === undefined ? seconds : (getLayerSeconds?.(tween.layer) ?? seconds);
      tween.ease ??= this.target.getGame().getEasing(tween.easing);
      // The sum of many frames falls short by a rounding error.
      if (tween.elapsed < tween.duration - 1e-9) this.show(tween, tween.ease(tween.getProgress()));
      else this.finish(tween);
    }
  }
  private show(tween: Tween, part: number): void {
    tween.value = tween.interpolate(tween.from, tween.to, part);
    if (tween.isPair) tween.secondValue = tween.interpolate(tween.secondFrom, tween.secondTo, part);
    tween.set ??= this.host.setters[tween.kind];
    tween.set?.(this.target as never, tween);
  }
  private finish(tween: Tween): void {
    tween.elapsed = tween.duration;
    tween.state = 'finished';
    this.show(tween, 1);
    this.host.onFinished?.(this.target, tween);
  }

  exists(identifier: string): boolean {
    return this.tweens.has(identifier);
  }
  isPlaying(identifier: string): boolean {
    return this.tweens.get(identifier)?.state === 'playing';
  }
  hasFinished(identifier: string): boolean {
    return this.tweens.get(identifier)?.state === 'finished';
  }
  setPaused(identifier: string, isPaused: boolean): void {
    const tween = this.tweens.get(identifier);
    if (tween && tween.state !== 'finished') tween.state = isPaused ? 'paused' : 'playing';
  }
  stop(identifier: string, jumpsToEnd: boolean): void {
    const tween = this.tweens.get(identifier);
    if (!tween || tween.state === 'finished') return;
    if (jumpsToEnd) this.finish(tween);
    else tween.state = 'finished';
  }
  remove(identifier: string): void {
    this.tweens.delete(identifier);
    this.inOrder = null;
  }
  getProgress(identifier: string): number {
    return this.tweens.get(identifier)?.getProgress() ?? 0;
  }
  getValue(identifier: string): number {
    const tween = this.tweens.get(identifier);
    return tween && !tween.isPair ? tween.value : 0;
  }
}

registerSavedClasses({ Tween, TweenManager });

/** The expression has no scene from which to reach the project's named easings. */
let game: RuntimeGame | undefined;
addGameCompanion((page) => {
  game = page.game;
});

evtTools['tween'] = {
  ease: (easing: string, from: number, to: number, weighting: number): number =>
    lerp(from, to, (game?.getEasing(easing) ?? getEasingFunction(easing))?.(weighting) ?? weighting),
};
