export { GlitchFilter } from 'pixi-filters/glitch';
