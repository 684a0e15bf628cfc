/** Reads values that a model or a page wrote: each can be missing, of another type or out of range. */

export type Values = Readonly<Record<string, unknown>>;

export const isRecord = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Control characters, and those that reverse the direction of the text around them. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: They are what is to be removed.
const unwanted = /[\u0000-\u001f\u202a-\u202e\u2066-\u2069]/g;

/** A single line of at most `max` characters; empty for anything but a text. */
export const text = (value: unknown, max: number): string =>
  typeof value === 'string' ? value.replace(unwanted, ' ').trim().slice(0, max) : '';

export const isWithin = (value: unknown, min: number, max: number): value is number =>
  typeof value === 'number' && value >= min && value <= max;

export const limit = (value: unknown, min: number, max: number, initial: number): number =>
  typeof value === 'number' && Number.isFinite(value) ? Math.min(max, Math.max(min, value)) : initial;

/** The same, as a whole number. */
export const clamp = (value: unknown, min: number, max: number, initial: number): number =>
  Math.round(limit(value, min, max, initial));

export const choices = <Choice extends string>(
  value: unknown,
  allowed: readonly Choice[],
  initial: Choice,
): Choice => allowed.find((choice) => choice === value) ?? initial;

/** "#" and six hexadecimal digits, as red, green and blue; otherwise null. */
export function readColor(value: unknown): [number, number, number] | null {
  if (typeof value !== 'string' || !/^#[\da-f]{6}$/i.test(value)) return null;
  const color = Number.parseInt(value.slice(1), 16);
  return [color >> 16, (color >> 8) & 255, color & 255];
}
