/*
 * Binds the HslAdjustment effect to its filter, which has all its parameters under the same names.
 */
import { registerEffect } from './internal/registerEffect';
import { HslAdjustmentFilter } from './pixi-filters/filter-hsl-adjustment';

registerEffect('HslAdjustment', {
  make: () => new HslAdjustmentFilter(),
  numbers: ['hue', 'saturation', 'lightness', 'alpha'],
  booleans: ['colorize'],
});
