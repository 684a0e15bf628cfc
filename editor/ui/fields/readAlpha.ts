/** The alpha that a text says, from 0 to 1; the last valid one when it says none. */
export function readAlpha(text: string | number, lastValid: number): number {
  const alpha = typeof text === 'number' ? text : Number.parseFloat(text);
  return Number.isNaN(alpha) ? lastValid : Math.min(1, Math.max(0, alpha));
}
