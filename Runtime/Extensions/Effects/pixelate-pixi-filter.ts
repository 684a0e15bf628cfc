/*
 * Binds the Pixelate effect to its filter, with blocks of at least one pixel.
 */
import { registerEffect } from './internal/registerEffect';
import { PixelateFilter } from './pixi-filters/filter-pixelate';

registerEffect('Pixelate', {
  make: () => new PixelateFilter(),
  apply(filter, { numbers }) {
    filter.size = Math.max(1, numbers['size'] ?? 10);
  },
});
