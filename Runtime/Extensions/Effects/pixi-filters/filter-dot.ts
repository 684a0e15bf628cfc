export { DotFilter } from 'pixi-filters/dot';
