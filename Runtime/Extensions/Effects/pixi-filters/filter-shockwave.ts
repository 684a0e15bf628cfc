export { ShockwaveFilter } from 'pixi-filters/shockwave';
