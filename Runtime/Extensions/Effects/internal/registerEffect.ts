import { type Effect, readColor } from '@runtime/engine';
import { type FilterTarget, type PixiGameRenderer, registerFilter } from '@runtime/pixi';
import type { Filter } from 'pixi.js';

interface Frame {
  seconds: number;
  /** The size of the filtered area, in pixels of the screen. */
  getSize(): { width: number; height: number };
  /** True that many times per second. */
  isDue(frequency?: number): boolean;
}

interface EffectBinding<Type extends Filter> {
  make(effect: Effect, isOfLayer: boolean): Type;
  /** A number that the filter only takes when it is made. */
  compiledIn?: string;
  /** The parameters that the filter has under the same name. */
  numbers?: (keyof Type & string)[];
  colors?: (keyof Type & string)[];
  booleans?: (keyof Type & string)[];
  apply?(filter: Type, effect: Effect, renderer: PixiGameRenderer, target: FilterTarget): void;
  update?(filter: Type, effect: Effect, frame: Frame): void;
}

/** Each unit is a look at every pixel, and a negative size would be endless. The editor offers up to 25. */
export const readKernelSize = (size = 5): number => Math.min(100, Math.max(0, Math.round(size) || 0));

/** Each unit is a render pass. */
export const readQuality = (quality = 1): number => Math.min(20, Math.max(1, Math.round(quality)));

export function registerEffect<Type extends Filter>(name: string, binding: EffectBinding<Type>): void {
  const { compiledIn = '', numbers = [], colors = [], booleans = [] } = binding;
  registerFilter(`Effects::${name}`, (renderer, target) => {
    const { view, objects } = target;
    let current: { filter: Type; effect: Effect; compiled?: number } | undefined;
    let waited = 0;
    const frame: Frame = {
      seconds: 0,
      getSize: () => (objects && view.filterArea) || view.getBounds(),
      isDue(frequency = 60) {
        waited += frame.seconds * frequency;
        const isDue = waited >= 1;
        waited %= 1;
        return isDue;
      },
    };
    return {
      get filter() {
        return current?.filter;
      },
      apply(effect) {
        const compiled = effect.numbers[compiledIn];
        if (!current || current.compiled !== compiled) {
          current?.filter.destroy();
          current = { filter: binding.make(effect, !!objects), effect, compiled };
        }
        const { filter } = current;
        const set = (key: string, value: unknown) => value !== undefined && Reflect.set(filter, key, value);
        for (const key of numbers) set(key, effect.numbers[key]);
        for (const key of booleans) set(key, effect.booleans[key]);
        for (const key of colors) set(key, readColor(effect.texts[key] ?? '255;255;255'));
        binding.apply?.(filter, effect, renderer, target);
      },
      update(seconds) {
        frame.seconds = seconds;
        if (current?.effect.isEnabled) binding.update?.(current.filter, current.effect, frame);
      },
    };
  });
}
