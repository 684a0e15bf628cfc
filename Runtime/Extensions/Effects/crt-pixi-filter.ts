import { registerEffect } from './internal/registerEffect';
import { CRTFilter } from './pixi-filters/filter-crt';

registerEffect('CRT', {
  // A seed of 0 makes no noise.
  make: () => new CRTFilter({ seed: 0.5 }),
  numbers: [
    'lineWidth',
    'lineContrast',
    'noise',
    'curvature',
    'noiseSize',
    'vignetting',
    'vignettingAlpha',
    'vignettingBlur',
    'padding',
  ],
  booleans: ['verticalLine'],
  update(filter, { numbers }, { seconds, isDue }) {
    filter.time += seconds * 20 * (numbers['animationSpeed'] ?? 1);
    if (isDue(numbers['animationFrequency'])) filter.seed = Math.random();
  },
});
