/*
 * Binds the Twist effect to its filter.
 */
import { registerEffect } from './internal/registerEffect';
import { TwistFilter } from './pixi-filters/filter-twist';

registerEffect('Twist', {
  make: () => new TwistFilter(),
  numbers: ['radius', 'angle', 'padding'],
  update(filter, { numbers }, { getSize }) {
    const { width, height } = getSize();
    // The parameters are fractions of the area, so 0.5 stays in the middle at any size.
    filter.offset = { x: (numbers['offsetX'] ?? 0.5) * width, y: (numbers['offsetY'] ?? 0.5) * height };
  },
});
