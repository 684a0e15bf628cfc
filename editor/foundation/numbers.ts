/** Halves go up: 1.25 gives 1.3, -2.5 gives -2. */
export function roundToDecimals(value: number, decimals: number): number {
  const factor = 10 ** decimals;
  return Math.round(value * factor) / factor;
}

/** The text of a number: "1.5" and not "1.50". */
export const toFixedWithoutTrailingZeros = (value: number, decimals: number): string =>
  String(Number(value.toFixed(decimals)));
