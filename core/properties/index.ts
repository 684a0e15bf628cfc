export { MapStringPropertyDescriptor } from './MapStringPropertyDescriptor';
export { MeasurementBaseUnit, MeasurementUnit } from './MeasurementUnit';
export { PropertyChoice } from './PropertyChoice';
export { PropertyDescriptor } from './PropertyDescriptor';
