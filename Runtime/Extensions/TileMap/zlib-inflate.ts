export { inflateTileLayer } from './internal/inflate';
