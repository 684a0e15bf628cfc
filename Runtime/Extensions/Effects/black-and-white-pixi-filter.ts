/*
 * Registers an effect that mixes colors towards their luma: opacity 1 leaves only gray.
 */
import { registerColorEffect } from './internal/registerColorEffect';

registerColorEffect('BlackAndWhite', { opacity: 1 }, 'mix(color, vec3(luma), opacity)');
