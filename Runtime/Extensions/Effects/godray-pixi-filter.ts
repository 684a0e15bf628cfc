import { editShader } from './internal/editShader';
import { registerEffect } from './internal/registerEffect';
import { GodrayFilter } from './pixi-filters/filter-godray';

registerEffect<GodrayFilter>('Godray', {
  // Rays only add light: as they come, they darken what shows through. On an object they keep to its shape.
  make: (_effect, isOfLayer) =>
    editShader(new GodrayFilter(), {
      'mist.a = 1.0;': `mist.a = 0.0; ${isOfLayer ? '' : 'mist *= texture(uTexture, vTextureCoord).a;'}`,
    }),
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
