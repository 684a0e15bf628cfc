import { clamp, wrap } from '@runtime/engine';
import { registerWeather, type WeatherFrame, type WeatherProperties } from './registerWeather';
import { Specks } from './Specks';
import type { WeatherKind } from './weatherKinds';

/**
 * Most specks have no state: `hash` gives each its traits, and its place follows from the time. `makeDraw` is called
 * once for each effect, for what has state.
 */
export function registerSpeckWeather<Kind extends WeatherKind>(
  kind: Kind,
  blendMode: 'normal' | 'add',
  makeDraw: () => (specks: Specks, properties: WeatherProperties<Kind>, frame: WeatherFrame) => void,
): void {
  registerWeather(kind, () => {
    const specks = new Specks(blendMode);
    const draw = makeDraw();
    return {
      view: specks.view,
      draw(properties, frame) {
        specks.clear();
        draw(specks, properties, frame);
      },
    };
  });
}

/** Amounts are given for a screen of 1280 by 720. */
export const scaleAmount = (amount: number, { width, height }: WeatherFrame): number =>
  clamp((amount * width * height) / (1280 * 720), 0, 20_000);

/** What leaves the screen comes back on the other side, out of sight. */
export const onScreen = (position: number, size: number, margin = 40): number =>
  wrap(position, size + 2 * margin) - margin;

/** 0 by day, for what only shows at night. Without a clock it always shows. */
export const getNightShare = (onlyAtNight: boolean, { weather: { clock } }: WeatherFrame): number =>
  onlyAtNight && clock.isUsed ? clock.getDarkness() : 1;
