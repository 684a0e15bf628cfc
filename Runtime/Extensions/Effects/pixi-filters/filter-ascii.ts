export { AsciiFilter } from 'pixi-filters/ascii';
