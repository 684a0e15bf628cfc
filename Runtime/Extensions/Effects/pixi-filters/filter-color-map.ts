export { ColorMapFilter } from 'pixi-filters/color-map';
