export { BulgePinchFilter } from 'pixi-filters/bulge-pinch';
