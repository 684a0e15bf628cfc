/**
 * Colours as users and projects write them: "255;128;0" (red, green and blue from 0 to 255), "#ff8000", the number
 * 0xff8000, and the record {r, g, b, a}.
 *
 * Mind the alpha: colours read from hexadecimal forms get 255, colours read from "r;g;b" get 1.
 */
export interface RgbColor {
  r: number;
  g: number;
  b: number;
  a?: number;
}

export type RgbComponents = [red: number, green: number, blue: number];

export const rgbColorToRgbString = (color: RgbColor | null | undefined): string =>
  color ? `${color.r};${color.g};${color.b}` : '';

export const hexNumberToRgbArray = (value: number): RgbComponents => [
  (value >> 16) & 255,
  (value >> 8) & 255,
  value & 255,
];

export const clampRgbComponent = (value: number): number => Math.max(0, Math.min(255, value));

/** Like games, takes what is beyond 255 for 255. */
export const rgbToHexNumber = (r: number, g: number, b: number): number =>
  (clampRgbComponent(r) << 16) + (clampRgbComponent(g) << 8) + (clampRgbComponent(b) << 0);

/** Six digits, without "#". */
const rgbToHex = (r: number, g: number, b: number): string =>
  rgbToHexNumber(r, g, b).toString(16).padStart(6, '0');

export const rgbToHexString = (r: number, g: number, b: number): string => `#${rgbToHex(r, g, b)}`;

export function rgbStringToRgbColor(text: string, alpha = 1): Required<RgbColor> | null {
  const [r, g, b, ...others] = text
    .replaceAll('"', '')
    .split(';')
    .map((part) => Number.parseInt(part, 10));
  if (r === undefined || g === undefined || b === undefined || others.length > 0) return null;
  return Number.isNaN(r + g + b) ? null : { r, g, b, a: alpha };
}

export function rgbStringToHexNumber(text: string): number {
  const color = rgbStringToRgbColor(text);
  return color ? rgbToHexNumber(color.r, color.g, color.b) : 0;
}

export function rgbStringToHexString(text: string): string {
  const color = rgbStringToRgbColor(text);
  return color ? rgbToHexString(color.r, color.g, color.b) : '#000000';
}

const isRgbString = (text: string): boolean => text.split(';').length === 3;
const hexStringToNumber = (text: string): number => Number.parseInt(text.replace('#', ''), 16);

export const colorStringToHexNumber = (text: string): number =>
  isRgbString(text) ? rgbStringToHexNumber(text) : hexStringToNumber(text);

export function hexNumberToRgbColor(value: number): Required<RgbColor> {
  const [r, g, b] = hexNumberToRgbArray(value);
  return { r, g, b, a: 255 };
}

export const hexStringToRgbColor = (text: string): Required<RgbColor> =>
  hexNumberToRgbColor(hexStringToNumber(text));

export const hexNumberToRgbString = (value: number): string => hexNumberToRgbArray(value).join(';');

export const colorStringToRgbString = (text: string): string =>
  isRgbString(text) ? text : rgbColorToRgbString(hexStringToRgbColor(text));

/**
 * The "r;g;b" form of what a user types, also as "255, 128, 0", "255 128 0", "#ff8000", "ff8000" or "#f80". Null for what
 * is no colour.
 */
export function readTypedColor(text: string): string | null {
  if (!text.trim()) return '';
  const rgb = text.trim().replace(/(?<=\d)[\s,]+(?=\d)/g, ';');
  if (isRgbString(rgb)) return rgbStringToRgbColor(rgb) && rgb;
  const [, digits] = /^\s*#?([\da-f]{6}|[\da-f]{3})\s*$/i.exec(text) ?? [];
  if (!digits) return null;
  return colorStringToRgbString(digits.length === 3 ? digits.replace(/./g, '$&$&') : digits);
}

/** Hue, saturation and lightness, each from 0 to 1. */
export function rgbToHsl(red: number, green: number, blue: number): [h: number, s: number, l: number] {
  const [r, g, b] = [red / 255, green / 255, blue / 255];
  const largest = Math.max(r, g, b);
  const smallest = Math.min(r, g, b);
  const lightness = (largest + smallest) / 2;
  const spread = largest - smallest;
  if (spread === 0) return [0, 0, lightness];
  const saturation = spread / (lightness > 0.5 ? 2 - largest - smallest : largest + smallest);
  let hue: number;
  if (largest === r) hue = (g - b) / spread + (g < b ? 6 : 0);
  else if (largest === g) hue = (b - r) / spread + 2;
  else hue = (r - g) / spread + 4;
  return [hue / 6, saturation, lightness];
}

/** Whether dark texts and symbols are read better on the colour. */
export const isLightColor = ({ r, g, b }: RgbColor): boolean => 0.299 * r + 0.587 * g + 0.114 * b > 186;
