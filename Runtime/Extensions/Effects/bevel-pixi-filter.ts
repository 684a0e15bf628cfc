import { registerEffect } from './internal/registerEffect';
import { BevelFilter } from './pixi-filters/filter-bevel';

registerEffect('Bevel', {
  make: () => new BevelFilter(),
  numbers: ['rotation', 'lightAlpha', 'shadowAlpha'],
  colors: ['lightColor', 'shadowColor'],
  apply(filter, { numbers }) {
    // The filter has one width: the distance scales it.
    filter.thickness = ((numbers['thickness'] ?? 2) * (numbers['distance'] ?? 15)) / 15;
  },
});
