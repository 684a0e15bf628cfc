import { NoiseFilter } from 'pixi.js';
import { registerEffect } from './internal/registerEffect';

registerEffect('Noise', {
  make: () => new NoiseFilter(),
  numbers: ['noise'],
  update(filter, _effect, { isDue }) {
    if (isDue(24)) filter.seed = Math.random();
  },
});
