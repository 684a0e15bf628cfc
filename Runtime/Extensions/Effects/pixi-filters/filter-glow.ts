export { GlowFilter } from 'pixi-filters/glow';
