export { RadialBlurFilter } from 'pixi-filters/radial-blur';
