/** Colours in events and data are strings, 'R;G;B', or hexadecimal, '#RRGGBB'. Renderers take 0xRRGGBB. */
export function readColor(text: string): number {
  const parts = text.split(';').map((part) => Number.parseInt(part, 10) || 0);
  if (parts.length >= 3) return makeColor(parts[0]!, parts[1]!, parts[2]!);
  const hex = /^#?([0-9a-f]{3}|[0-9a-f]{6})$/i.exec(text.trim())?.[1];
  if (!hex) return 0;
  return Number.parseInt(hex.length === 3 ? hex.replace(/./g, '$&$&') : hex, 16);
}

const clampComponent = (value: number): number => Math.min(255, Math.max(0, Math.round(value)));

export const makeColor = (red: number, green: number, blue: number): number =>
  clampComponent(red) * 0x10000 + clampComponent(green) * 0x100 + clampComponent(blue);

export const writeColor = (color: number): string =>
  `${(color >> 16) & 0xff};${(color >> 8) & 0xff};${color & 0xff}`;

/** Interpolates between two colours, from 0 (the first) to 1 (the second). */
export function mixColors(from: number, to: number, part: number): number {
  const mix = (shift: number) => {
    const start = (from >> shift) & 0xff;
    return start + (((to >> shift) & 0xff) - start) * part;
  };
  return makeColor(mix(16), mix(8), mix(0));
}
