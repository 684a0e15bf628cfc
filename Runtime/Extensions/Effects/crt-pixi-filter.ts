import { registerEffect } from './internal/registerEffect';
import { CRTFilter } from './pixi-filters/filter-crt';

registerEffect('CRT', {
  make: () => new CRTFilter(),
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
