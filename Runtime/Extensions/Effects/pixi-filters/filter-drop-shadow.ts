export { DropShadowFilter } from 'pixi-filters/drop-shadow';
