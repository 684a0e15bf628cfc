import { editShader } from './internal/editShader';
import { registerEffect } from './internal/registerEffect';
import { OldFilmFilter } from './pixi-filters/filter-old-film';

/** Else the grain fills the box of an object. */
const keepToShape = { 'color += _noise * noise;': 'color += _noise * noise * finalColor.a;' };

registerEffect<OldFilmFilter>('OldFilm', {
  // A seed of 0 makes no noise.
  make: (_effect, isOfLayer) => editShader(new OldFilmFilter({ seed: 0.5 }), isOfLayer ? {} : keepToShape),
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
