import { NoiseFilter } from 'pixi.js';
import { editShader } from './internal/editShader';
import { registerEffect } from './internal/registerEffect';

/** Also lightens and darkens what lies below the transparent parts of a layer. */
const coverTransparent = {
  'finalColor = color;': `vec4 veil = diff > 0.0 ? vec4(vec3(diff), 0.0) : vec4(vec3(0.0), -diff);
    finalColor = color + veil * (1.0 - color.a);`,
};

registerEffect<NoiseFilter>('Noise', {
  // Looks set this; it isn't offered to users.
  make: ({ booleans }) =>
    editShader(new NoiseFilter(), booleans['coversTransparent'] ? coverTransparent : {}),
  numbers: ['noise'],
  update(filter, _effect, { isDue }) {
    if (isDue(24)) filter.seed = Math.random();
  },
});
