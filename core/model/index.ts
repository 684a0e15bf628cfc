export { Effect } from './effects/Effect';
export { EffectsContainer } from './effects/EffectsContainer';
