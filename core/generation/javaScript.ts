/*
 * How pieces of JavaScript are put together. Code is text everywhere in this folder; the only rule is that binary
 * operators stand between blanks.
 */

export const textCode = (text: string): string => JSON.stringify(text);

/** Code as a part of a calculation: in parentheses when it is one itself. */
export const grouped = (code: string): string => (findBlanks(code).length > 0 ? `(${code})` : code);

/** The blanks that don't stand in parentheses or texts. */
function findBlanks(code: string): number[] {
  const blanks: number[] = [];
  let depth = 0;
  for (let position = 0; position < code.length; position++) {
    const sign = code[position];
    if (sign === '"') position = endOfText(code, position);
    else if (sign === '(' || sign === '[' || sign === '{') depth++;
    else if (sign === ')' || sign === ']' || sign === '}') depth--;
    else if (sign === ' ' && depth === 0) blanks.push(position);
  }
  return blanks;
}

function endOfText(code: string, start: number): number {
  let position = start + 1;
  while (code[position] !== '"') position += code[position] === '\\' ? 2 : 1;
  return position;
}

/** The opposite of a test. */
export function negated(test: string): string {
  if (test === 'true') return 'false';
  if (test === 'false') return 'true';
  const [first, second, ...others] = findBlanks(test);
  if (first === undefined) return test.startsWith('!') ? test.slice(1) : `!${test}`;
  const opposite = others.length === 0 && opposites[test.slice(first + 1, second)];
  return opposite ? `${test.slice(0, first)} ${opposite}${test.slice(second)}` : `!(${test})`;
}
/** Only these: with "not a number", neither `<` nor `>=` is true. */
const opposites: Record<string, string> = { '===': '!==', '!==': '===' };

export const recordCode = (members: readonly string[]): string =>
  members.length > 0 ? `{ ${members.join(', ')} }` : '{}';

/** Moves lines to the right. Generated code has no text that goes over several lines. */
export const indented = (code: string, depth = 1): string => code.replace(/^(?=.)/gm, '  '.repeat(depth));

export const commentCode = (text: string): string => `// ${text.replace(/\s+/g, ' ').trim()}`;
