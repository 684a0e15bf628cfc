/*
 * Binds the KawaseBlur effect to its filter, passing blur as strength and both pixelize numbers as
 * one size.
 */
import { readQuality, registerEffect } from './internal/registerEffect';
import { KawaseBlurFilter } from './pixi-filters/filter-kawase-blur';

registerEffect('KawaseBlur', {
  make: () => new KawaseBlurFilter(),
  apply(filter, { numbers }) {
    const { blur = 0.5, pixelizeX = 1, pixelizeY = 1, padding = 0, quality } = numbers;
    filter.pixelSize = { x: pixelizeX, y: pixelizeY };
    filter.quality = readQuality(quality);
    // This sets the padding afresh, so repeated calls don't pile up.
    filter.strength = blur;
    // Setting the strength has just computed what the blur needs.
    filter.padding += padding;
  },
});
