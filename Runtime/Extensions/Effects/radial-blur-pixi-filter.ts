/*
 * Binds the RadialBlur effect to its filter.
 */
import { readKernelSize, registerEffect } from './internal/registerEffect';
import { RadialBlurFilter } from './pixi-filters/filter-radial-blur';

registerEffect('RadialBlur', {
  make: () => new RadialBlurFilter(),
  numbers: ['radius', 'angle', 'padding'],
  apply(filter, { numbers }) {
    filter.kernelSize = readKernelSize(numbers['kernelSize']);
  },
  update(filter, { numbers }, { getSize }) {
    const { width, height } = getSize();
    // The parameters are fractions and the filter takes pixels: 0.5 of a width of 200 is 100. The
    // size may change between frames.
    filter.center = { x: (numbers['centerX'] ?? 0.5) * width, y: (numbers['centerY'] ?? 0.5) * height };
  },
});
