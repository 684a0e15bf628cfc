import { registerColorEffect } from './internal/registerColorEffect';

// Multiplying would burn out all that is bright already.
registerColorEffect(
  'Brightness',
  { brightness: 0.8 },
  'mix(color, 1.0 - (1.0 - color) * (1.0 - color), brightness)',
);
