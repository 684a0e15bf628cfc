/*
 * Binds the MotionBlur effect to its filter.
 */
import { readKernelSize, registerEffect } from './internal/registerEffect';
import { MotionBlurFilter } from './pixi-filters/filter-motion-blur';

registerEffect('MotionBlur', {
  make: () => new MotionBlurFilter(),
  numbers: ['velocityX', 'velocityY', 'offset'],
  apply(filter, { numbers }) {
    // Rounded and kept from 0 to 100, so 7.6 gives 8.
    filter.kernelSize = readKernelSize(numbers['kernelSize']);
  },
});
