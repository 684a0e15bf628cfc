/*
 * Binds the ZoomBlur effect to its filter.
 */
import { registerEffect } from './internal/registerEffect';
import { ZoomBlurFilter } from './pixi-filters/filter-zoom-blur';

registerEffect('ZoomBlur', {
  make: () => new ZoomBlurFilter(),
  numbers: ['innerRadius', 'strength', 'padding'],
  update(filter, { numbers }, { getSize }) {
    const { width, height } = getSize();
    // Turns fractions of the area into pixels, anew each frame as the area may move or grow.
    filter.center = { x: (numbers['centerX'] ?? 0.5) * width, y: (numbers['centerY'] ?? 0.5) * height };
  },
});
