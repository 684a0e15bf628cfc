/*
 * Binds the TiltShift effect to its filter.
 */
import { registerEffect } from './internal/registerEffect';
import { TiltShiftFilter } from './pixi-filters/filter-tilt-shift';

registerEffect('TiltShift', {
  make: () => new TiltShiftFilter(),
  numbers: ['blur', 'gradientBlur'],
  update(filter, _effect, { getSize }) {
    const { width, height } = getSize();
    // Both points lie at half the height, so the line between them stays level and centered.
    filter.start = { x: 0, y: height / 2 };
    filter.end = { x: width, y: height / 2 };
  },
});
