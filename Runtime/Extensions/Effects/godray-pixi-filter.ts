import { registerEffect } from './internal/registerEffect';
import { GodrayFilter } from './pixi-filters/filter-godray';

registerEffect('Godray', {
  make: () => new GodrayFilter(),
  numbers: ['lacunarity', 'angle', 'gain', 'padding'],
  booleans: ['parallel'],
  apply(filter, { numbers }) {
    filter.alpha = (numbers['light'] ?? 30) / 60;
    filter.center = { x: numbers['x'] ?? 100, y: numbers['y'] ?? 100 };
  },
  update(filter, { numbers }, { seconds }) {
    filter.time += seconds * (numbers['animationSpeed'] ?? 1);
  },
});
