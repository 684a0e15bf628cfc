import { editShader } from './internal/editShader';
import { readQuality, registerEffect } from './internal/registerEffect';
import { AdvancedBloomFilter } from './pixi-filters/filter-advanced-bloom';

/** The bloom fades in above its threshold: a sharp one draws a line across gradients, such as a sky. */
function makeFilter(): AdvancedBloomFilter {
  const filter = new AdvancedBloomFilter();
  editShader(filter['_extractFilter'], {
    'finalColor = color;':
      'finalColor = color * smoothstep(uThreshold, min(1.0, uThreshold + 0.4), brightness);',
  });
  return filter;
}

registerEffect('AdvancedBloom', {
  make: makeFilter,
  numbers: ['threshold', 'bloomScale', 'brightness', 'blur', 'padding'],
  apply(filter, { numbers }) {
    filter.quality = readQuality(numbers['quality']);
  },
});
