export { HslAdjustmentFilter } from 'pixi-filters/hsl-adjustment';
