/** Splits the text of one line, where quotes, parentheses and brackets hold their content together. */

/** What is wrong with one line. The parser goes on with the next. */
export class LineError extends Error {}

export const maxNesting = 64;

/** Returns the positions of the characters that are outside of quotes and brackets. Stops at a `#` comment. */
function scan(text: string): { outside: number[]; end: number } {
  const outside: number[] = [];
  const closers: string[] = [];
  let isQuoted = false;
  for (let at = 0; at < text.length; at++) {
    const character = text[at]!;
    if (isQuoted) {
      if (character === '\\') at++;
      else isQuoted = character !== '"';
    } else if (character === '"') isQuoted = true;
    else if ('([{'.includes(character)) {
      if (closers.push(')]}'['([{'.indexOf(character)]!) > maxNesting)
        throw new LineError('Parentheses are nested too deeply.');
    } else if (')]}'.includes(character)) {
      if (closers.pop() !== character)
        throw new LineError(`There is a \`${character}\` that closes nothing.`);
    } else if (closers.length === 0) {
      if (character === '#') return { outside, end: at };
      outside.push(at);
    }
  }
  if (isQuoted)
    throw new LineError(
      'A closing `"` is missing. Inside a text, write \\" for a quote and \\n for a line break.',
    );
  if (closers.length > 0)
    throw new LineError(`A closing \`${closers.at(-1)}\` is missing. A statement can't span several lines.`);
  return { outside, end: text.length };
}

export const removeComment = (text: string): string => text.slice(0, scan(text).end).trim();

function splitAt(text: string, separators: string): string[] {
  // Only a whole line can end in a comment: a `#` in a part of it, as in a file name, is ordinary text.
  const cuts = scan(text.replaceAll('#', '_')).outside.filter((at) => separators.includes(text[at]!));
  return [...cuts, text.length].map((end, index) => text.slice((cuts[index - 1] ?? -1) + 1, end));
}

export const splitArguments = (text: string): string[] =>
  text.trim() ? splitAt(text, ',').map((argument) => argument.trim()) : [];

/** Each word keeps the spaces after it but one, so that joining words with a space restores the text. */
export function splitWords(text: string): string[] {
  const words: string[] = [];
  for (const word of splitAt(text.trim(), ' \t'))
    if (word) words.push(word);
    else if (words.length > 0) words[words.length - 1] += ' ';
  return words;
}
