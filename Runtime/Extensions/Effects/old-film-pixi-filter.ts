import { registerEffect } from './internal/registerEffect';
import { OldFilmFilter } from './pixi-filters/filter-old-film';

registerEffect('OldFilm', {
  make: () => new OldFilmFilter(),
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
