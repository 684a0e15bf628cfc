import type { EffectData } from '@core/tables/savedFormat';

/** An effect of a running layer or object. */
export interface Effect {
  readonly name: string;
  readonly type: string;
  isEnabled: boolean;
  readonly numbers: Record<string, number>;
  readonly texts: Record<string, string>;
  readonly booleans: Record<string, boolean>;
}

const makeEffect = (data: EffectData): Effect => ({
  name: data.name,
  type: data.effectType,
  isEnabled: data.enabled ?? true,
  numbers: { ...data.doubleParameters },
  texts: { ...data.stringParameters },
  booleans: { ...data.booleanParameters },
});

/** The effects of a layer or an object, in the order in which they apply. Renderers watch `version`. */
export class EffectList {
  static readonly notSaved: readonly string[] = ['version'];

  readonly effects: Effect[];
  /** Grows with every change. */
  version = 0;

  constructor(data: readonly EffectData[] = []) {
    this.effects = data.map(makeEffect);
  }
  static makeExample(): EffectList {
    const parameters = { doubleParameters: { '': 0 }, stringParameters: { '': '' } };
    return new EffectList([{ name: '', effectType: '', ...parameters, booleanParameters: { '': false } }]);
  }

  onRestored(): void {
    this.version++;
  }

  find(name: string): Effect | undefined {
    return this.effects.find((effect) => effect.name === name);
  }
  has(name: string): boolean {
    return this.find(name) !== undefined;
  }
  /** Adds the effect at the end; it replaces one of the same name. */
  add(data: EffectData): void {
    this.remove(data.name);
    this.effects.push(makeEffect(data));
    this.version++;
  }
  /**
   * Has these at the end, in place of all whose names begin alike. Events may ask for them in each frame: those that are
   * there aren't made again.
   */
  replaceGroup(prefix: string, data: readonly EffectData[]): void {
    const [others, present]: Effect[][] = [[], []];
    for (const effect of this.effects) (effect.name.startsWith(prefix) ? present : others)!.push(effect);
    const wanted = data.map(makeEffect);
    if (JSON.stringify(present) === JSON.stringify(wanted)) return;
    this.effects.splice(0, this.effects.length, ...others!, ...wanted);
    this.version++;
  }
  remove(name: string): void {
    const position = this.effects.findIndex((effect) => effect.name === name);
    if (position < 0) return;
    this.effects.splice(position, 1);
    this.version++;
  }
  clear(): void {
    if (this.effects.length === 0) return;
    this.effects.length = 0;
    this.version++;
  }
  /** Hot reload: effects that the editor didn't change stay as events have left them. */
  updateFrom(old: readonly EffectData[] = [], current: readonly EffectData[] = []): void {
    if (JSON.stringify(old) !== JSON.stringify(current)) {
      const before = old.map((data) => JSON.stringify(data));
      const declared = current.flatMap((data) =>
        before.includes(JSON.stringify(data)) ? (this.find(data.name) ?? []) : makeEffect(data),
      );
      const names = [...old, ...current].map(({ name }) => name);
      const added = this.effects.filter(({ name }) => !names.includes(name));
      this.effects.splice(0, this.effects.length, ...declared, ...added);
    }
    // Also without a change: their images may have been replaced.
    this.version++;
  }

  isEnabled(name: string): boolean {
    return this.find(name)?.isEnabled ?? false;
  }
  setEnabled(name: string, isEnabled: boolean): void {
    if (this.isEnabled(name) === isEnabled) return;
    this.change(name, (effect) => {
      effect.isEnabled = isEnabled;
    });
  }
  getNumber(name: string, parameter: string): number {
    return this.find(name)?.numbers[parameter] ?? 0;
  }
  setNumber(name: string, parameter: string, value: number): void {
    this.change(name, ({ numbers }) => {
      numbers[parameter] = value;
    });
  }
  setText(name: string, parameter: string, value: string): void {
    this.change(name, ({ texts }) => {
      texts[parameter] = value;
    });
  }
  setBoolean(name: string, parameter: string, value: boolean): void {
    this.change(name, ({ booleans }) => {
      booleans[parameter] = value;
    });
  }
  private change(name: string, edit: (effect: Effect) => void): void {
    const effect = this.find(name);
    if (!effect) return;
    edit(effect);
    this.version++;
  }
}

/** All parameters of an effect in one record. */
export const getEffectParameters = ({
  numbers,
  texts,
  booleans,
}: Effect): Record<string, number | string | boolean> => ({ ...numbers, ...texts, ...booleans });

export function makeEffectData(
  name: string,
  effectType: string,
  parameters: Readonly<Record<string, number | string | boolean>>,
): EffectData {
  const pick = <Value>(type: string) =>
    Object.fromEntries(Object.entries(parameters).filter(([, value]) => typeof value === type)) as Record<
      string,
      Value
    >;
  return {
    name,
    effectType,
    doubleParameters: pick('number'),
    stringParameters: pick('string'),
    booleanParameters: pick('boolean'),
  };
}
