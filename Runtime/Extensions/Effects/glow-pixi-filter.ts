import { registerEffect } from './internal/registerEffect';
import { GlowFilter } from './pixi-filters/filter-glow';

registerEffect<GlowFilter>('Glow', {
  make: ({ numbers }) => new GlowFilter({ distance: Math.min(100, Math.max(1, numbers['distance'] ?? 15)) }),
  compiledIn: 'distance',
  numbers: ['innerStrength', 'outerStrength'],
  colors: ['color'],
});
