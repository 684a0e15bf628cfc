/*
 * Binds the BulgePinch effect to its filter, which takes all four numbers under their own names.
 */
import { registerEffect } from './internal/registerEffect';
import { BulgePinchFilter } from './pixi-filters/filter-bulge-pinch';

registerEffect('BulgePinch', {
  make: () => new BulgePinchFilter(),
  numbers: ['centerX', 'centerY', 'radius', 'strength'],
});
