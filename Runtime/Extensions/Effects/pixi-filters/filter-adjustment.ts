export { AdjustmentFilter } from 'pixi-filters/adjustment';
