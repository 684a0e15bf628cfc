/*
 * Blends colors towards a blue tone of their luma, darkened by intensity.
 */
import { registerColorEffect } from './internal/registerColorEffect';

registerColorEffect(
  'Night',
  { intensity: 0.5, opacity: 0.5 },
  'mix(color, luma * vec3(0.3, 0.42, 0.9) * (1.0 - intensity), opacity)',
);
