export { ZoomBlurFilter } from 'pixi-filters/zoom-blur';
