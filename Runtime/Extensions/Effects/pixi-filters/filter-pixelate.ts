export { PixelateFilter } from 'pixi-filters/pixelate';
