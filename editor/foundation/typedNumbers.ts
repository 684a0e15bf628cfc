/** Reads what users type into number fields. */
import { evaluateArithmetic } from './evaluateArithmetic';
import { toPlainNumber } from './numbers';

export function readPlainNumber(typed: string): number | null {
  const text = toPlainNumber(typed);
  const number = /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i.test(text) ? Number(text) : Number.NaN;
  return Number.isFinite(number) ? number : null;
}

/** The result of a number or an expression; null when there is none. */
export function readTypedNumber(text: string): number | null {
  try {
    const result =
      readPlainNumber(text) ?? evaluateArithmetic(/[a-z]/i.test(text) ? text : text.replaceAll(',', '.'));
    return Number.isFinite(result) ? result : null;
  } catch (error) {
    console.warn(`Error computing ${text}:`, error);
    return null;
  }
}

/** Keeps the decimals of both. Null when the text is no plain number. */
export function stepTypedNumber(text: string, delta: number): number | null {
  const number = readPlainNumber(text);
  if (number === null) return null;
  const countDecimals = (part: string) => toPlainNumber(part).split('.')[1]?.length ?? 0;
  const decimals = Math.max(countDecimals(text), countDecimals(String(delta)));
  return Number((number + delta).toFixed(Math.min(decimals, 20)));
}
