/*
 * Binds the Glitch effect to its filter. A changed sampleSize makes a new filter, while the other
 * parameters are set on the present one.
 */
import { Filter } from 'pixi.js';
import { registerEffect } from './internal/registerEffect';
import { GlitchFilter } from './pixi-filters/filter-glitch';

/** The original destroys its texture while that is still bound. */
class Glitch extends GlitchFilter {
  override destroy(): void {
    Filter.prototype.destroy.call(this);
    super.destroy();
  }
}

registerEffect<Glitch>('Glitch', {
  make: ({ numbers }) =>
    new Glitch({ sampleSize: Math.min(4096, Math.max(8, numbers['sampleSize'] ?? 512)) }),
  compiledIn: 'sampleSize',
  numbers: ['offset', 'direction', 'fillMode', 'minSize'],
  booleans: ['average'],
  apply(filter, { numbers }) {
    // Slices are whole and kept from 2 to 512: 0 gives 2, and 5.4 gives 5.
    filter.slices = Math.min(512, Math.max(2, Math.round(numbers['slices'] ?? 5)));
    for (const channel of ['red', 'green', 'blue'] as const)
      filter[channel] = { x: numbers[`${channel}X`] ?? 0, y: numbers[`${channel}Y`] ?? 0 };
    // Rebuilds the displacement texture, so it has to follow the new slices.
    filter.refresh();
  },
  update(filter, { numbers }, { isDue }) {
    if (!isDue(numbers['animationFrequency'])) return;
    filter.seed = Math.random();
    // Without this, the new seed would leave the slices where they are.
    filter.refresh();
  },
});
