import { type JsonRecord, readString } from '../serialization/json';

/** Red, green and blue, each from 0 to 255. */
export type Color = readonly [number, number, number];

export const colorText = (color: Color): string => color.join(';');

/** Reads a color written as `R;G;B`. */
export function readColor(data: JsonRecord, key: string, fallback: Color): Color {
  const text = readString(data, key);
  if (text === '') return fallback;
  const [red, green, blue] = text.split(';').map(Number);
  return red !== undefined && green !== undefined && blue !== undefined && !Number.isNaN(red + green + blue)
    ? [red, green, blue]
    : fallback;
}
