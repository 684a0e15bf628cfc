export { ReflectionFilter } from 'pixi-filters/reflection';
