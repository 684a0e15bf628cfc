/** Colours as text, "#rrggbb" or "#rrggbbaa", and as pixels hold them. */
import { readTypedColor, rgbStringToHexString } from '@foundation/colors';

/** Takes what the program's own fields take, and "#rrggbbaa". Null for what is no colour. */
export function readColor(typed: string): string | null {
  const [, withAlpha] = /^\s*#?([\da-f]{8})\s*$/i.exec(typed) ?? [];
  if (withAlpha) return `#${withAlpha.toLowerCase()}`;
  const rgb = readTypedColor(typed);
  return rgb ? rgbStringToHexString(rgb) : null;
}

export function parseColor(text: string): number {
  const [red = 0, green = 0, blue = 0, alpha = 255] = (text.match(/[0-9a-f]{2}/gi) ?? []).map((part) =>
    Number.parseInt(part, 16),
  );
  return ((alpha << 24) | (blue << 16) | (green << 8) | red) >>> 0;
}

export function formatColor(pixel: number): string {
  const parts = [0, 8, 16, 24].map((shift) => ((pixel >>> shift) & 255).toString(16).padStart(2, '0'));
  return `#${(parts[3] === 'ff' ? parts.slice(0, 3) : parts).join('')}`;
}

/** Greys first, then the hues from dark to light: enough to start with. */
export const swatches = [
  ...['#000000', '#3b3b44', '#6e6e78', '#a5a5ad', '#d8d8dc', '#ffffff'],
  ...['#4a1c2b', '#8f2d3c', '#d9483b', '#f08a4b', '#f7c65d', '#fbeaa3'],
  ...['#163832', '#23685a', '#3fa06a', '#8cc84b', '#cfe57a', '#8a5a3c'],
  ...['#1d2352', '#2f4fa8', '#3f8fe0', '#6fd0ee', '#7b4bb5', '#d97fd0'],
];
