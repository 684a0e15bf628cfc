import { type Easing, getEasingFunction } from '@core/tables/easings';
import {
  addGameCompanion,
  evtTools,
  lerp,
  mixColors,
  type RuntimeGame,
  registerSavedClasses,
  Variable,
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
interface HasGame {
  getGame(): RuntimeGame;
}

/** One flat record, because thousands are read in each frame. */
export class Tween {
  static readonly notSaved = ['startedIn', 'replaced'];
  /** The frame of the scene in which events have last started it; -1 if they have stopped it since. */
  startedIn = -1;
  /** The tween with the same identifier that it has replaced. */
  replaced: Tween | undefined;
  private state: 'playing' | 'paused' | 'finished' = 'playing';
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
  private ease: Easing | undefined;
  private set: Setter<never> | undefined;
  readonly kind: string;
  readonly easing: string;
  readonly names: readonly string[];
  readonly variable: Variable | undefined;
  readonly layer: string | undefined;
  readonly deletesOwner: boolean;

  constructor(
    readonly identifier: string,
    tween: NewTween,
  ) {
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
  static makeExample(): Tween {
    const variable = new Variable();
    return new Tween('', { kind: '', from: [0], to: [0], easing: '', duration: 0, names: [''], variable });
  }

  step<Target extends HasGame>(seconds: number, target: Target, host: TweenHost<Target>): void {
    this.elapsed += seconds;
    this.ease ??= target.getGame().getEasing(this.easing);
    // The sum of many frames falls short by a rounding error.
    if (this.elapsed < this.duration - 1e-9) this.show(this.ease(this.getProgress()), target, host);
    else this.finish(target, host);
  }
  private show<Target>(part: number, target: Target, host: TweenHost<Target>): void {
    this.value = this.interpolate(this.from, this.to, part);
    if (this.isPair) this.secondValue = this.interpolate(this.secondFrom, this.secondTo, part);
    this.set ??= host.setters[this.kind];
    this.set?.(target as never, this);
  }
  private interpolate(start: number, end: number, part: number): number {
    if (part === 1) return end;
    if (this.interpolation === 'color') return mixColors(start, end, part);
    // Exponential steps can't start at 0, reach it or cross it.
    return this.interpolation === 'exponential' && start * end > 0
      ? start * (end / start) ** part
      : start + (end - start) * part;
  }
  private finish<Target>(target: Target, host: TweenHost<Target>): void {
    this.elapsed = this.duration;
    this.state = 'finished';
    this.show(1, target, host);
    host.onFinished?.(target, this);
  }

  isPlaying(): boolean {
    return this.state === 'playing';
  }
  hasFinished(): boolean {
    return this.state === 'finished';
  }
  getProgress(): number {
    return this.duration > 0 ? Math.min(1, this.elapsed / this.duration) : 1;
  }
  /** 0 when there are two. */
  getValue(): number {
    return this.isPair ? 0 : this.value;
  }
  setPaused(isPaused: boolean): void {
    if (this.state !== 'finished') this.state = isPaused ? 'paused' : 'playing';
  }
  stop<Target>(jumpsToEnd: boolean, target: Target, host: TweenHost<Target>): void {
    if (this.state === 'finished') return;
    if (jumpsToEnd) {
      this.finish(target, host);
      return;
    }
    this.state = 'finished';
    this.startedIn = -1;
  }
}

const goal = ['kind', 'to', 'secondTo', 'duration', 'easing', 'variable', 'layer', 'deletesOwner'] as const;
const haveSameGoal = (one: Tween, other: Tween): boolean =>
  goal.every((key) => one[key] === other[key]) && `${one.names}` === `${other.names}`;
const isSame = (value: number, other: number): boolean => Math.abs(value - other) < 1e-3;
/** False if events have moved the object meanwhile, or changed whatever else is tweened. A mere value is the tween's own. */
const isUntouched = (running: Tween, made: Tween): boolean =>
  made.kind === 'value' || (isSame(made.from, running.value) && isSame(made.secondFrom, running.secondValue));

/**
 * The list with a tween added, or put in the place of the one with its identifier. One that events start in each frame goes
 * on, also if they always start another one before it: otherwise, it would never get far. At its end, it stays finished
 * until they have stopped starting it for a frame. So guards patrol for ever: "A has finished: start B", "B has finished:
 * start A".
 */
export function addTween(tweens: Tween[], identifier: string, tween: NewTween, frame: number): Tween[] {
  const made = new Tween(identifier, tween);
  const former = findTween(tweens, identifier);
  const isGoingOn = (each: Tween | undefined) =>
    each && frame - each.startedIn <= 1 && haveSameGoal(each, made) && isUntouched(each, made);
  const added = [former, former?.replaced].find(isGoingOn) ?? made;
  added.setPaused(false);
  added.startedIn = frame;
  if (!former) return tweens.concat(added);
  if (added === former) return tweens;
  added.replaced = former;
  former.replaced = undefined;
  return tweens.map((other) => (other === former ? added : other));
}
export const removeTween = (tweens: Tween[], identifier: string): Tween[] =>
  tweens.filter((tween) => tween.identifier !== identifier);
export const findTween = (tweens: Tween[], identifier: string): Tween | undefined =>
  tweens.find((tween) => tween.identifier === identifier);

registerSavedClasses({ Tween });

/** The expression has no scene from which to reach the project's named easings. */
let game: RuntimeGame | undefined;
addGameCompanion((page) => {
  game = page.game;
});

evtTools['tween'] = {
  ease: (easing: string, from: number, to: number, weighting: number): number =>
    lerp(from, to, (game?.getEasing(easing) ?? getEasingFunction(easing))?.(weighting) ?? weighting),
};
