import { splitCharacters } from '../drawing/characters';
import { withoutError, writeNumber } from '../numbers';
import { readNumber } from '../variables/readNumber';

export const textToNumber = readNumber as (text: string) => number;
export const numberToText = writeNumber;
export const largeNumberToText = (number: number): string =>
  Number.isFinite(number)
    ? withoutError(number).toLocaleString('en-US', { useGrouping: false, maximumFractionDigits: 20 })
    : String(number);

/* Characters are counted as players see them. The first is at 0. */

let latest = { text: '', characters: [] as readonly string[] };
/** Events often read one character after the other, and splitting a long text takes a while. */
function charactersOf(text: string): readonly string[] {
  if (latest.text !== text) latest = { text, characters: splitCharacters(text) };
  return latest.characters;
}

const indexOfCharacter = (text: string, unit: number): number =>
  unit < 0 ? -1 : getLength(text.slice(0, unit));

export const getLength = (text: string): number => charactersOf(text).length;
export const find = (text: string, searched: string): number =>
  indexOfCharacter(text, text.indexOf(searched));
export const findLast = (text: string, searched: string): number =>
  indexOfCharacter(text, text.lastIndexOf(searched));
export const getPart = (text: string, start: number, length: number): string => {
  const from = Math.max(0, Math.floor(start));
  return charactersOf(text)
    .slice(from, from + Math.max(0, Math.floor(length)))
    .join('');
};
export const getCharacter = (text: string, position: number): string => getPart(text, position, 1);
/** Caps the length of a string that a mistake in events can create. */
export const repeat = (text: string, times: number): string =>
  text.repeat(Math.min(Math.max(0, Math.floor(times)), Math.floor(1_000_000 / (text.length || 1))));
export const replaceAll = (text: string, searched: string, replacement: string): string =>
  searched === '' ? text : text.split(searched).join(replacement);
export const toUpperCase = (text: string): string => text.toUpperCase();
export const toLowerCase = (text: string): string => text.toLowerCase();
export const trim = (text: string): string => text.trim();
export const getNewLine = (): string => '\n';
