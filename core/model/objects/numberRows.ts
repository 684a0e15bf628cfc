import { MeasurementUnit } from '../../metadata/MeasurementUnit';

/* What rows of properties have in common whose number counts something. */
const number = (unit: MeasurementUnit) => ({ type: 'number', unit }) as const;
export const pixels = number(MeasurementUnit.getPixel());
export const pixelAcceleration = number(MeasurementUnit.getPixelAcceleration());
export const degrees = number(MeasurementUnit.getDegreeAngle());
export const degreesPerSecond = number(MeasurementUnit.getAngularSpeed());
export const seconds = number(MeasurementUnit.getSecond());
