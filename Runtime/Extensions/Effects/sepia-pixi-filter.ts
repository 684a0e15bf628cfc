/*
 * Blends colors towards a warm brown tone of their luma.
 */
import { registerColorEffect } from './internal/registerColorEffect';

registerColorEffect('Sepia', { opacity: 1 }, 'mix(color, luma * vec3(1.25, 1.02, 0.76), opacity)');
