/*
 * Registers the ColorReplace effect, which renames two parameters for its filter: newColor becomes
 * targetColor and epsilon becomes tolerance.
 */
import { readColor } from '@runtime/engine';
import { registerEffect } from './internal/registerEffect';
import { ColorReplaceFilter } from './pixi-filters/filter-color-replace';

registerEffect('ColorReplace', {
  make: () => new ColorReplaceFilter(),
  colors: ['originalColor'],
  apply(filter, { numbers, texts }) {
    filter.targetColor = readColor(texts['newColor'] ?? '255;255;255');
    filter.tolerance = numbers['epsilon'] ?? 0.4;
  },
});
