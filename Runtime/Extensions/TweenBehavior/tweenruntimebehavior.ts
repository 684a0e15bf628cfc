import {
  type HeldPart,
  type Kinds,
  RuntimeBehavior,
  type RuntimeObject,
  readColor,
  registerBehavior,
  type Variable,
  writeColor,
} from '@runtime/engine';
import {
  addTween,
  findTween,
  type NewTween,
  removeTween,
  type Setter,
  Tween,
  type TweenHost,
} from './TweenManager';

/** Properties that only some types of objects have. Their tweens leave other objects as they are. */
type Tweenable = RuntimeObject &
  Partial<
    Record<`get${Optional}`, () => number> &
      Record<`set${Optional}`, (value: number) => void> & {
        getColor(): string;
        setColor(color: string): void;
      }
  >;
type Optional = 'Z' | 'Depth' | 'RotationX' | 'RotationY' | 'CharacterSize';
type NumberProperty =
  Optional | 'X' | 'Y' | 'Angle' | 'Width' | 'Height' | 'Opacity' | 'Scale' | 'ScaleX' | 'ScaleY';

/** Written out: calls by a computed name are several times slower. */
const numberSetters = {
  X: (object, { value }) => object.setX(value),
  Y: (object, { value }) => object.setY(value),
  Angle: (object, { value }) => object.setAngle(value),
  Width: (object, { value }) => object.setWidth(value),
  Height: (object, { value }) => object.setHeight(value),
  Opacity: (object, { value }) => object.setOpacity(value),
  Scale: (object, { value }) => object.setScale?.(value),
  ScaleX: (object, { value }) => object.setScaleX?.(value),
  ScaleY: (object, { value }) => object.setScaleY?.(value),
  Z: (object, { value }) => object.setZ?.(value),
  Depth: (object, { value }) => object.setDepth?.(value),
  RotationX: (object, { value }) => object.setRotationX?.(value),
  RotationY: (object, { value }) => object.setRotationY?.(value),
  CharacterSize: (object, { value }) => object.setCharacterSize?.(value),
} satisfies Record<NumberProperty, Setter<Tweenable>>;

const setters: Record<string, Setter<Tweenable>> = {
  ...numberSetters,
  aroundCenter(object, tween) {
    const [x, y] = [object.getCenterXInScene(), object.getCenterYInScene()];
    numberSetters[tween.names[0] as NumberProperty](object, tween);
    object.setCenterPositionInScene(x, y);
  },
  position: (object, { value, secondValue }) => object.setPosition(value, secondValue),
  color: (object, { value }) => object.setColor?.(writeColor(value)),
  variable: (_object, { variable, value }) => variable?.setNumber(value),
  effectNumber: (object, { names, value }) => object.setEffectDoubleParameter(names[0]!, names[1]!, value),
  effectColor: (object, { names, value }) =>
    object.setEffectStringParameter(names[0]!, names[1]!, writeColor(value)),
};

const host: TweenHost<Tweenable> = {
  setters,
  onFinished: (object, { deletesOwner }) => deletesOwner && object.deleteFromScene(),
};

/** How the parameters of most actions end. */
type Timing = [easing: string, seconds: number, deletesOwner: boolean];
type NumberArguments = [id: string, to: number, ...timing: Timing, isAroundCenter?: boolean];

class TweenBehavior extends RuntimeBehavior<Tweenable> {
  static readonly kinds: Kinds = { tweens: (value) => value instanceof Tween };

  private tweens: Tween[] = [];

  override doStepPreEvents(): void {
    for (const tween of this.tweens)
      if (tween.isPlaying()) tween.step(this.owner.getElapsedTime() / 1000, this.owner, host);
  }

  override holds(part: HeldPart): boolean {
    const isPosition = part === 'X' || part === 'Y';
    return this.tweens.some(
      (tween) => tween.isPlaying() && (tween.kind === part || (isPosition && tween.kind === 'position')),
    );
  }

  private add(
    id: string,
    tween: Omit<NewTween, 'easing' | 'duration'>,
    [easing, duration, deletesOwner]: Timing,
  ): void {
    const frame = this.getScene().getFrameNumber();
    this.tweens = addTween(this.tweens, id, { ...tween, easing, duration, deletesOwner }, frame);
  }
  private addNumber(
    property: NumberProperty,
    [id, to, easing, seconds, deletes, isAroundCenter]: NumberArguments,
  ): void {
    const from = [this.owner[`get${property}`]?.() ?? 0];
    this.add(id, { kind: isAroundCenter ? 'aroundCenter' : property, names: [property], from, to: [to] }, [
      easing,
      seconds,
      deletes,
    ]);
  }

  addVariableTween(
    id: string,
    variable: Variable,
    from: number,
    to: number,
    easing: string,
    milliseconds: number,
    deletes: boolean,
  ): void {
    this.add(id, { kind: 'variable', variable, from: [from], to: [to] }, [
      easing,
      milliseconds / 1000,
      deletes,
    ]);
  }
  addVariableTween2(
    id: string,
    variable: Variable,
    to: number,
    easing: string,
    milliseconds: number,
    deletes: boolean,
  ): void {
    this.addVariableTween(id, variable, variable.getAsNumber(), to, easing, milliseconds, deletes);
  }
  addVariableTween3(id: string, variable: Variable, to: number, ...[easing, seconds, deletes]: Timing): void {
    this.addVariableTween2(id, variable, to, easing, seconds * 1000, deletes);
  }
  addValueTween(
    id: string,
    from: number,
    to: number,
    easing: string,
    seconds: number,
    isExponential: boolean,
    deletes: boolean,
  ): void {
    const interpolation = isExponential ? 'exponential' : 'linear';
    this.add(id, { kind: 'value', interpolation, from: [from], to: [to] }, [easing, seconds, deletes]);
  }
  addPositionTween(id: string, x: number, y: number, ...timing: Timing): void {
    this.add(id, { kind: 'position', from: [this.owner.getX(), this.owner.getY()], to: [x, y] }, timing);
  }
  addColorTween(id: string, color: string, ...timing: Timing): void {
    const from = [readColor(this.owner.getColor?.() ?? '')];
    this.add(id, { kind: 'color', interpolation: 'color', from, to: [readColor(color)] }, timing);
  }
  addNumberEffectPropertyTween(
    id: string,
    to: number,
    effect: string,
    property: string,
    ...timing: Timing
  ): void {
    const from = [this.owner.effects.getNumber(effect, property)];
    this.add(id, { kind: 'effectNumber', names: [effect, property], from, to: [to] }, timing);
  }
  addColorEffectPropertyTween(
    id: string,
    color: string,
    effect: string,
    property: string,
    ...timing: Timing
  ): void {
    const from = [readColor(this.owner.effects.find(effect)?.texts[property] ?? '')];
    this.add(
      id,
      {
        kind: 'effectColor',
        interpolation: 'color',
        names: [effect, property],
        from,
        to: [readColor(color)],
      },
      timing,
    );
  }
  addPositionXTween(...args: NumberArguments): void {
    this.addNumber('X', args);
  }
  addPositionYTween(...args: NumberArguments): void {
    this.addNumber('Y', args);
  }
  addPositionZTween(...args: NumberArguments): void {
    this.addNumber('Z', args);
  }
  addAngleTween(...args: NumberArguments): void {
    this.addNumber('Angle', args);
  }
  addRotationXTween(...args: NumberArguments): void {
    this.addNumber('RotationX', args);
  }
  addRotationYTween(...args: NumberArguments): void {
    this.addNumber('RotationY', args);
  }
  addWidthTween(...args: NumberArguments): void {
    this.addNumber('Width', args);
  }
  addHeightTween(...args: NumberArguments): void {
    this.addNumber('Height', args);
  }
  addDepthTween(...args: NumberArguments): void {
    this.addNumber('Depth', args);
  }
  addScaleTween(...args: NumberArguments): void {
    this.addNumber('Scale', args);
  }
  addScaleXTween(...args: NumberArguments): void {
    this.addNumber('ScaleX', args);
  }
  addScaleYTween(...args: NumberArguments): void {
    this.addNumber('ScaleY', args);
  }
  addOpacityTween(...args: NumberArguments): void {
    this.addNumber('Opacity', args);
  }
  addCharacterSizeTween(...args: NumberArguments): void {
    this.addNumber('CharacterSize', args);
  }

  private find(id: string): Tween | undefined {
    return findTween(this.tweens, id);
  }
  exists(id: string): boolean {
    return this.find(id) !== undefined;
  }
  isPlaying(id: string): boolean {
    return this.find(id)?.isPlaying() ?? false;
  }
  hasFinished(id: string): boolean {
    return this.find(id)?.hasFinished() ?? false;
  }
  pauseTween(id: string): void {
    this.find(id)?.setPaused(true);
  }
  resumeTween(id: string): void {
    this.find(id)?.setPaused(false);
  }
  stopTween(id: string, jumpsToEnd: boolean): void {
    this.find(id)?.stop(jumpsToEnd, this.owner, host);
  }
  removeTween(id: string): void {
    this.tweens = removeTween(this.tweens, id);
  }
  getProgress(id: string): number {
    return this.find(id)?.getProgress() ?? 0;
  }
  getValue(id: string): number {
    return this.find(id)?.getValue() ?? 0;
  }
}

registerBehavior('Tween::TweenBehavior', TweenBehavior);
