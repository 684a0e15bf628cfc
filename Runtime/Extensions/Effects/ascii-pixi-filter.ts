/*
 * Registers the ASCII effect, with size as its one number.
 */
import { registerEffect } from './internal/registerEffect';
import { AsciiFilter } from './pixi-filters/filter-ascii';

registerEffect('Ascii', {
  make: () => new AsciiFilter(),
  numbers: ['size'],
});
