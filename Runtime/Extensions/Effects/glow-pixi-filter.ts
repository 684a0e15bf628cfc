import { registerEffect } from './internal/registerEffect';
import { GlowFilter } from './pixi-filters/filter-glow';

/** The shader looks so often around each pixel. */
const mostLooks = 2000;

registerEffect<GlowFilter>('Glow', {
  make({ numbers }) {
    const distance = Math.min(100, Math.max(1, numbers['distance'] ?? 15));
    // Twice as far, there are four times as many pixels to look at. It then leaves out more of them.
    const quality = Math.min(0.1, mostLooks / (2 * Math.PI * distance ** 2));
    return new GlowFilter({ distance, quality });
  },
  compiledIn: 'distance',
  numbers: ['innerStrength', 'outerStrength'],
  colors: ['color'],
});
