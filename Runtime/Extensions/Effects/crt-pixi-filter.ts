/*
 * Binds the CRT effect to its filter and then animates it: the filter's time runs on with each
 * frame, while its noise seed changes only when due.
 */
import { editShader } from './internal/editShader';
import { registerEffect } from './internal/registerEffect';
import { CRTFilter } from './pixi-filters/filter-crt';

/** Else the noise fills the box of an object. */
const keepToShape = {
  'finalColor += vec4(n, n, n, finalColor.a);': 'finalColor.rgb += n * finalColor.a;',
  'finalColor *= vec4(v, v, v, finalColor.a);': 'finalColor.rgb *= v;',
};

registerEffect<CRTFilter>('CRT', {
  // A seed of 0 makes no noise.
  make: (_effect, isOfLayer) => editShader(new CRTFilter({ seed: 0.5 }), isOfLayer ? {} : keepToShape),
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
    // At speed 1, a frame of 0.05 seconds adds 1 to the time.
    filter.time += seconds * 20 * (numbers['animationSpeed'] ?? 1);
    // A frequency of 0 is never due, so the seed then stays as it is.
    if (isDue(numbers['animationFrequency'])) filter.seed = Math.random();
  },
});
