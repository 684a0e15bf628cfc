/*
 * Tints colors blue by lowering red and green most.
 */
import { registerColorEffect } from './internal/registerColorEffect';

registerColorEffect('LightNight', { opacity: 1 }, 'mix(color, color * vec3(0.55, 0.62, 0.95), opacity)');
