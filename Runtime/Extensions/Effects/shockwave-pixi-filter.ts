import { registerEffect } from './internal/registerEffect';
import { ShockwaveFilter } from './pixi-filters/filter-shockwave';

registerEffect('Shockwave', {
  make: () => new ShockwaveFilter(),
  numbers: ['speed', 'amplitude', 'wavelength', 'brightness', 'radius'],
  update(filter, { numbers }, { getSize, seconds }) {
    const { width, height } = getSize();
    filter.center = { x: (numbers['centerX'] ?? 0.5) * width, y: (numbers['centerY'] ?? 0.5) * height };
    // The time runs in the effect itself, so that setting it back to 0 always restarts the wave.
    filter.time = numbers['time'] ?? 0;
    numbers['time'] = filter.time + seconds;
  },
});
