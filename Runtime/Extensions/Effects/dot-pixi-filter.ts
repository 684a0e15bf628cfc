/*
 * Binds the Dot effect to its filter, copying scale and angle.
 */
import { registerEffect } from './internal/registerEffect';
import { DotFilter } from './pixi-filters/filter-dot';

registerEffect('Dot', {
  make: () => new DotFilter(),
  numbers: ['scale', 'angle'],
});
