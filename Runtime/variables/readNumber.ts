import { toFinite } from '../numbers';

/** The number at the start of a string; 0 when there is none, so that games never calculate with NaN. */
export function readNumber(value: string | number | boolean): number {
  return toFinite(typeof value === 'string' ? Number.parseFloat(value) : Number(value));
}
