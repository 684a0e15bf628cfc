import { registerEffect } from './internal/registerEffect';
import { OldFilmFilter } from './pixi-filters/filter-old-film';

registerEffect('OldFilm', {
  // A seed of 0 makes no noise.
  make: () => new OldFilmFilter({ seed: 0.5 }),
  numbers: [
    'sepia',
    'noise',
    'noiseSize',
    'scratch',
    'scratchDensity',
    'scratchWidth',
    'vignetting',
    'vignettingAlpha',
    'vignettingBlur',
  ],
  update(filter, { numbers }, { isDue }) {
    if (isDue(numbers['animationFrequency'])) filter.seed = Math.random();
  },
});
