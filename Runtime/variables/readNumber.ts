/** The number at the start of a string; 0 when there is none, so that games never calculate with NaN. */
export function readNumber(value: string | number | boolean): number {
  const number = typeof value === 'string' ? Number.parseFloat(value) : Number(value);
  return Number.isNaN(number) ? 0 : number;
}
