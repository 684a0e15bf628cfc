export { KawaseBlurFilter } from 'pixi-filters/kawase-blur';
