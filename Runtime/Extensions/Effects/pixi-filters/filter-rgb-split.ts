export { RGBSplitFilter } from 'pixi-filters/rgb-split';
