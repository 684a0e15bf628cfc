export { TwistFilter } from 'pixi-filters/twist';
