/*
 * Registers color adjustment, whose eight numbers registerEffect handles without an apply step
 * here.
 */
import { registerEffect } from './internal/registerEffect';
import { AdjustmentFilter } from './pixi-filters/filter-adjustment';

registerEffect('Adjustment', {
  make: () => new AdjustmentFilter(),
  numbers: ['gamma', 'saturation', 'contrast', 'brightness', 'red', 'green', 'blue', 'alpha'],
});
