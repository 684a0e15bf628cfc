export { TiltShiftFilter } from 'pixi-filters/tilt-shift';
