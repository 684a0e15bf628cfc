/** Parses an alpha from 0 to 1; returns the last valid one if the text is invalid. */
export function readAlpha(text: string | number, lastValid: number): number {
  const alpha = typeof text === 'number' ? text : Number.parseFloat(text);
  return Number.isNaN(alpha) ? lastValid : Math.min(1, Math.max(0, alpha));
}
