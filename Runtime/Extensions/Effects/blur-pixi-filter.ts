import { BlurFilter } from 'pixi.js';
import { readQuality, registerEffect } from './internal/registerEffect';

registerEffect('Blur', {
  make: ({ numbers }) =>
    new BlurFilter({ kernelSize: Math.min(15, Math.max(5, (numbers['kernelSize'] ?? 5) | 1)) }),
  compiledIn: 'kernelSize',
  apply(filter, { numbers }, _renderer, { objects }) {
    // Else the background shows along the edges of the screen.
    filter.repeatEdgePixels = !!objects;
    filter.strength = numbers['blur'] ?? 8;
    // One pass alone shows as a grid of copies.
    filter.quality = readQuality(numbers['quality']) + 2;
    filter.resolution = Math.min(4, Math.max(0.1, numbers['resolution'] ?? 1));
  },
});
