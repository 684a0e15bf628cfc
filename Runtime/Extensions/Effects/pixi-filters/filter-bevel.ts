export { BevelFilter } from 'pixi-filters/bevel';
