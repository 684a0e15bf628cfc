/*
 * Binds the Outline effect to its filter, widening the area by the thickness so that the line has
 * room.
 */
import { registerEffect } from './internal/registerEffect';
import { OutlineFilter } from './pixi-filters/filter-outline';

registerEffect('Outline', {
  make: () => new OutlineFilter(),
  colors: ['color'],
  apply(filter, { numbers }) {
    filter.thickness = numbers['thickness'] ?? 2;
    filter.padding = filter.thickness + (numbers['padding'] ?? 0);
  },
});
