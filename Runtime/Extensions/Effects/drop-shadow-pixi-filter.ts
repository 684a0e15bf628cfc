/*
 * Binds the DropShadow effect to its filter, turning a distance and a rotation in degrees into an
 * offset.
 */
import { toRadians } from '@runtime/engine';
import { readQuality, registerEffect } from './internal/registerEffect';
import { DropShadowFilter } from './pixi-filters/filter-drop-shadow';

registerEffect('DropShadow', {
  make: () => new DropShadowFilter(),
  numbers: ['blur', 'alpha'],
  colors: ['color'],
  booleans: ['shadowOnly'],
  apply(filter, { numbers }) {
    const { distance = 1, rotation = 0, padding = 0, quality } = numbers;
    filter.quality = readQuality(quality);
    // A distance of 6 at rotation 90 gives x 0 and y 6, so the shadow falls straight down.
    filter.offset = {
      x: Math.cos(toRadians(rotation)) * distance,
      y: Math.sin(toRadians(rotation)) * distance,
    };
    // Setting the offset has just computed what the shadow needs.
    filter.padding += padding;
  },
});
