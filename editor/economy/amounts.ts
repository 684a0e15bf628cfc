/**
 * Amounts of values and tokens are whole numbers of any size, written in decimal digits: JSON numbers would lose digits
 * above 2^53. What a text must be to become one is decided here, and how one is shown.
 */
import { formatDecimal, parseDecimal } from '@core/tables/decimals';
import { i18n } from '@foundation/i18n';

const addWholeNumbers = (one: string, other: string): string => String(BigInt(one) + BigInt(other));
export const multiplyWholeNumbers = (one: string, other: string): string =>
  String(BigInt(one) * BigInt(other));
export const sumWholeNumbers = (numbers: readonly string[]): string => numbers.reduce(addWholeNumbers, '0');
/** Negative when the first one is smaller. */
export const compareWholeNumbers = (one: string, other: string): number =>
  Number(BigInt(one) > BigInt(other)) - Number(BigInt(one) < BigInt(other));

/** In groups of three digits, as the user's language writes them. */
export const formatWholeNumber = (digits: string | number): string =>
  BigInt(digits).toLocaleString(i18n.locale);

/** Null for everything but a whole number above zero. */
export function parseWholeNumber(text: string): string | null {
  const digits = /^0*([1-9]\d*)$/.exec(text.trim())?.[1];
  return digits ?? null;
}

/** Whole numbers above zero, with commas between them. */
export function parseWholeNumberList(text: string, maxLength: number): string[] | null {
  const numbers = text.split(',').map(parseWholeNumber);
  return numbers.length <= maxLength && numbers.every((number) => number !== null) ? numbers : null;
}

/** With all fraction digits, `parseTokenAmount` reads it back; with fewer, the number is rounded down. */
export const formatTokenUnits = (units: string, decimals: number, maxFractionDigits: number): string =>
  formatDecimal(units, decimals, maxFractionDigits);

/** The smallest units of a number of tokens. Null unless it is above zero. */
export function parseTokenAmount(text: string, decimals: number): string | null {
  const units = parseDecimal(text, decimals);
  return units === '0' ? null : units;
}

/** Hundredths of a percent. */
export function parsePercentAsBps(text: string): number | null {
  const bps = parseDecimal(text, 2);
  return bps === null ? null : Number(bps);
}
export const formatBpsAsPercent = (bps: number): string => formatDecimal(String(bps), 2);
