import { clamp, lerp } from './tools/math';

export { clamp, lerp };

/** 0 in place of what isn't a finite number, such as the result of a division by 0. */
export const toFinite = (value: number): number => (value - value === 0 ? value : 0);

/**
 * Without the last digits, which are off after calculations: a thousand times 0.1 is 100. Below 1 there are no more decimals
 * than at 1, since what is left of a subtraction has the error of what it was. Large sums of money keep their cents.
 */
export function withoutError(value: number): number {
  if (Number.isInteger(value)) return value;
  const digitsBeforePoint = 1 + Math.floor(Math.log10(Math.max(1, Math.abs(value))));
  return Number(value.toFixed(Math.max(2, 12 - digitsBeforePoint)));
}
/** As players read it. */
export const writeNumber = (value: number): string => String(withoutError(value));

/** The remainder, never negative. */
export const wrap = (value: number, length: number): number => ((value % length) + length) % length;

/** Eases from 0 at one edge to 1 at the other. */
export function smoothStep(from: number, to: number, value: number): number {
  const part = clamp((value - from) / (to - from), 0, 1);
  return part * part * (3 - 2 * part);
}

/** Between 0 and 1, always the same for the same integers. Leaves the game's random numbers alone. */
export function hash(index: number, salt = 0): number {
  let bits = Math.imul(index ^ Math.imul(salt + 1, 0x9e3779b1), 0x85ebca6b);
  bits = Math.imul(bits ^ (bits >>> 15), 0xc2b2ae35);
  return ((bits ^ (bits >>> 13)) >>> 0) / 2 ** 32;
}

/** Wanders smoothly between -1 and 1, changing its course once per unit of time. */
export function smoothNoise(time: number, salt = 0): number {
  const index = Math.floor(time);
  return lerp(hash(index, salt), hash(index + 1, salt), smoothStep(0, 1, time - index)) * 2 - 1;
}

/** Moves a value toward another, by no more than `most`. */
export const moveToward = (value: number, target: number, most: number): number =>
  value + clamp(target - value, -Math.max(0, most), Math.max(0, most));
