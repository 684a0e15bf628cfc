/** Rounds halves up: 1.25 to 1.3, -2.5 to -2. */
export function roundToDecimals(value: number, decimals: number): number {
  const factor = 10 ** decimals;
  return Math.round(value * factor) / factor;
}

/** Formats a number without trailing zeros: "1.5", not "1.50". */
export const toFixedWithoutTrailingZeros = (value: number, decimals: number): string =>
  String(Number(value.toFixed(decimals)));

export const clamp = (value: number, min: number, max: number): number => Math.min(Math.max(value, min), max);
