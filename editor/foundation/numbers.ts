/** Rounds halves up: 1.25 to 1.3, -2.5 to -2. */
export function roundToDecimals(value: number, decimals: number): number {
  const factor = 10 ** decimals;
  return Math.round(value * factor) / factor;
}

/** Formats a number without trailing zeros: "1.5", not "1.50". */
export const toFixedWithoutTrailingZeros = (value: number, decimals: number): string =>
  String(Number(value.toFixed(decimals)));

export const clamp = (value: number, min: number, max: number): number => Math.min(Math.max(value, min), max);

/**
 * What users type for a number, as JavaScript reads it: a single comma is the decimal point, and full-width characters
 * are those of an East Asian keyboard.
 */
export function toPlainNumber(text: string): string {
  const narrow = text.replace(/[\uff01-\uff5e]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0));
  return /^[^.,]*,[^.,]*$/.test(narrow) ? narrow.replace(',', '.') : narrow;
}

/** Takes the commas out of a pasted "1,250": 1250, unless users write 1.25 like that where they live. */
export function removeDigitGroups(pasted: string, locale?: string): string {
  const isGrouped = /^\s*[+-]?[1-9]\d{0,2}(,\d{3})+(\.\d+)?\s*$/.test(pasted);
  return isGrouped && !(0.5).toLocaleString(locale).includes(',') ? pasted.replaceAll(',', '') : pasted;
}
