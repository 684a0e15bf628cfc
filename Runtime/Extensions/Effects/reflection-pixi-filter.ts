/*
 * Binds the Reflection effect to its filter, whose end values have other names and whose wave
 * lengths form a pair.
 */
import { registerEffect } from './internal/registerEffect';
import { ReflectionFilter } from './pixi-filters/filter-reflection';

registerEffect('Reflection', {
  make: () => new ReflectionFilter(),
  numbers: ['boundary', 'amplitudeStart', 'alphaStart'],
  booleans: ['mirror'],
  apply(filter, { numbers }) {
    filter.amplitudeEnd = numbers['amplitudeEnding'] ?? 20;
    filter.waveLength = [numbers['waveLengthStart'] ?? 30, numbers['waveLengthEnding'] ?? 100];
    filter.alphaEnd = numbers['alphaEnding'] ?? 1;
  },
  update(filter, { numbers }, { seconds }) {
    // At speed 1 the time grows by 4 per second; 0 stops the waves.
    filter.time += seconds * 4 * (numbers['animationSpeed'] ?? 1);
  },
});
