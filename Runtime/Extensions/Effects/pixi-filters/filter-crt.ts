export { CRTFilter } from 'pixi-filters/crt';
