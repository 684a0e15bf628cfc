export { GodrayFilter } from 'pixi-filters/godray';
