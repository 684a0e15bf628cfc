import { registerColorEffect } from './internal/registerColorEffect';

registerColorEffect('Brightness', { brightness: 0.8 }, 'color * (1.0 + brightness)');
