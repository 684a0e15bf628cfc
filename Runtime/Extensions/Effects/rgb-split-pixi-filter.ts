/*
 * Binds the RGBSplit effect to its filter, joining numbers such as redX and redY into one offset
 * per channel.
 */
import { registerEffect } from './internal/registerEffect';
import { RGBSplitFilter } from './pixi-filters/filter-rgb-split';

registerEffect('RGBSplit', {
  make: () => new RGBSplitFilter(),
  apply(filter, { numbers }) {
    for (const channel of ['red', 'green', 'blue'] as const)
      filter[channel] = { x: numbers[`${channel}X`] ?? 0, y: numbers[`${channel}Y`] ?? 0 };
  },
});
