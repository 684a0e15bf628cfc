export { MotionBlurFilter } from 'pixi-filters/motion-blur';
