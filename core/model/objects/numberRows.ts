/*
 * Supplies the type and unit that property tables spread into their rows, so that a row adds only
 * its name, label and group.
 */
import { MeasurementUnit } from '../../properties/MeasurementUnit';

/* Common fields of number properties with a unit. */
const number = (unit: MeasurementUnit) => ({ type: 'number', unit }) as const;
export const pixels = number(MeasurementUnit.getPixel());
export const pixelAcceleration = number(MeasurementUnit.getPixelAcceleration());
export const degrees = number(MeasurementUnit.getDegreeAngle());
export const degreesPerSecond = number(MeasurementUnit.getAngularSpeed());
export const seconds = number(MeasurementUnit.getSecond());
