import { getEasingFunction } from '@core/tables/easings';
import {
  addGameCompanion,
  evtTools,
  lerp,
  mixColors,
  type RuntimeGame,
  registerSavedClasses,
  type Variable,
} from '@runtime/engine';

/** Data without callbacks, so that saves and the debugger can read it. */
export interface Tween {
  /** The key of what it changes, in the setters of its manager. */
  kind: string;
  from: number[];
  to: number[];
  easing: string;
  /** In seconds. */
  duration: number;
  elapsed: number;
  state: 'playing' | 'paused' | 'finished';
  interpolation: 'linear' | 'exponential' | 'color';
  /** The last value of a tween that has only one. */
  value: number;
  /** Names of what is changed: a property, or an effect and its property. */
  names: string[];
  variable?: Variable;
  /** Whose camera or effect it changes, and whose time it follows. */
  layer?: string;
  deletesOwner?: boolean;
}

export type NewTween = Pick<Tween, 'kind' | 'from' | 'to' | 'easing' | 'duration'> & Partial<Tween>;

/** What has tweens: a scene, or the behavior of an object. */
export interface TweenHost {
  getGame(): RuntimeGame;
  /** How long this frame lasts for the tween, in seconds. */
  getSeconds(tween: Tween): number;
  setValues(tween: Tween, first: number, second: number): void;
  onFinished?(tween: Tween): void;
}

function interpolate({ from, to, interpolation }: Tween, index: number, part: number): number {
  const [start, end] = [from[index] ?? 0, to[index] ?? 0];
  if (part === 1) return end;
  if (interpolation === 'color') return mixColors(start, end, part);
  // Exponential steps can't start at 0, reach it or cross it.
  return interpolation === 'exponential' && start * end > 0
    ? start * (end / start) ** part
    : lerp(start, end, part);
}

const getProgress = ({ elapsed, duration }: Tween): number =>
  duration > 0 ? Math.min(1, elapsed / duration) : 1;

/** Looking an easing up may parse a curve. */
const easings = new WeakMap<Tween, (time: number) => number>();

export class TweenManager {
  readonly tweens = new Map<string, Tween>();

  constructor(private readonly host: TweenHost) {}

  /** Replaces the tween with the same identifier. */
  add(identifier: string, tween: NewTween): void {
    const value = tween.from.length === 1 ? tween.from[0]! : 0;
    this.tweens.set(identifier, {
      elapsed: 0,
      state: 'playing',
      interpolation: 'linear',
      names: [],
      value,
      ...tween,
    });
  }

  step(): void {
    for (const tween of this.tweens.values()) {
      if (tween.state !== 'playing') continue;
      tween.elapsed += this.host.getSeconds(tween);
      // The sum of many frames falls short by a rounding error.
      if (tween.elapsed < tween.duration - 1e-9) this.show(tween, this.ease(tween));
      else this.finish(tween);
    }
  }
  private ease(tween: Tween): number {
    let easing = easings.get(tween);
    if (!easing) {
      easing = this.host.getGame().getEasing(tween.easing);
      easings.set(tween, easing);
    }
    return easing(getProgress(tween));
  }
  private show(tween: Tween, part: number): void {
    const first = interpolate(tween, 0, part);
    const isPair = tween.from.length > 1;
    if (!isPair) tween.value = first;
    this.host.setValues(tween, first, isPair ? interpolate(tween, 1, part) : 0);
  }
  private finish(tween: Tween): void {
    tween.elapsed = tween.duration;
    tween.state = 'finished';
    this.show(tween, 1);
    this.host.onFinished?.(tween);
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
  }
  getProgress(identifier: string): number {
    const tween = this.tweens.get(identifier);
    return tween ? getProgress(tween) : 0;
  }
  getValue(identifier: string): number {
    return this.tweens.get(identifier)?.value ?? 0;
  }
}

registerSavedClasses({ TweenManager });

/** The expression has no scene from which to reach the project's named easings. */
let game: RuntimeGame | undefined;
addGameCompanion((page) => {
  game = page.game;
});

evtTools['tween'] = {
  ease: (easing: string, from: number, to: number, weighting: number): number =>
    lerp(from, to, (game?.getEasing(easing) ?? getEasingFunction(easing))?.(weighting) ?? weighting),
};
