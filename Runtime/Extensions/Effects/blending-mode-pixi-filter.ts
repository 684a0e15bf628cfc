/*
 * Registers an effect that picks a blend mode by its index, so 2 gives multiply; an unknown index
 * gives normal.
 */
import { AlphaFilter } from 'pixi.js';
import { registerEffect } from './internal/registerEffect';

const modes = ['normal', 'add', 'multiply', 'screen'] as const;

registerEffect('BlendingMode', {
  make: () => new AlphaFilter(),
  apply(filter, { numbers }) {
    filter.blendMode = modes[numbers['blendmode'] ?? 0] ?? 'normal';
    filter.alpha = numbers['opacity'] ?? 1;
  },
});
