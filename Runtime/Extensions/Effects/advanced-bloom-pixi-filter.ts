import { readQuality, registerEffect } from './internal/registerEffect';
import { AdvancedBloomFilter } from './pixi-filters/filter-advanced-bloom';

registerEffect('AdvancedBloom', {
  make: () => new AdvancedBloomFilter(),
  numbers: ['threshold', 'bloomScale', 'brightness', 'blur', 'padding'],
  apply(filter, { numbers }) {
    filter.quality = readQuality(numbers['quality']);
  },
});
