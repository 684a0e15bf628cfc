export { ColorReplaceFilter } from 'pixi-filters/color-replace';
