import * as z from 'zod';

/** A value that is stored as text. Agents often pass the number or the boolean itself. */
export const valueText = z.preprocess(
  (value) => (typeof value === 'number' || typeof value === 'boolean' ? String(value) : value),
  z.string(),
);

/** The number that a text starts with, such as "640px" or "1e3". NaN for "1,920" or "800 600": neither is its first part. */
export const readNumber = (text: string): number =>
  /^\s*[+-]?[\d.]+[\s,;'_]+\d/.test(text) ? Number.NaN : Number.parseFloat(text);
