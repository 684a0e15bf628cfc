import * as z from 'zod';

/** A value that is stored as text. Agents often pass the number or the boolean itself. */
export const valueText = z.preprocess(
  (value) => (typeof value === 'number' || typeof value === 'boolean' ? String(value) : value),
  z.string(),
);
