export { OutlineFilter } from 'pixi-filters/outline';
