/*
 * Helpers for building JavaScript. Code is plain strings everywhere in this folder; the only rule is that binary
 * operators are surrounded by spaces.
 */

export const textCode = (text: string): string => JSON.stringify(text);

/** Code as an operand: parenthesized if it contains an operator. */
export const grouped = (code: string): string => (findBlanks(code).length > 0 ? `(${code})` : code);

/** Spaces outside of parentheses and string literals. */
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

/** Whether code reads a variable. A word in a longer string literal counts too. */
export const isReading = (code: string, variable: string): boolean =>
  code.includes(variable) && code.split(/[^\p{ID_Continue}"]+/u).includes(variable);

/** The opposite of a test. */
export function negated(test: string): string {
  if (test === 'true') return 'false';
  if (test === 'false') return 'true';
  const [first, second, ...others] = findBlanks(test);
  if (first === undefined) return test.startsWith('!') ? test.slice(1) : `!${test}`;
  const opposite = others.length === 0 && opposites[test.slice(first + 1, second)];
  return opposite ? `${test.slice(0, first)} ${opposite}${test.slice(second)}` : `!(${test})`;
}
/** Only these: with NaN, neither `<` nor `>=` is true. */
const opposites: Record<string, string> = { '===': '!==', '!==': '===' };

export const recordCode = (members: readonly string[]): string =>
  members.length > 0 ? `{ ${members.join(', ')} }` : '{}';

/** Indents lines. Generated code has no multi-line strings. */
export function indented(code: string, depth = 1): string {
  const margin = '  '.repeat(depth);
  const isBlankFirst = code === '' || code.startsWith('\n');
  // Not with the flag `m`, for which some characters in strings end lines, too.
  return (isBlankFirst ? '' : margin) + code.replace(/\n(?=[^\n])/g, `\n${margin}`);
}

export const commentCode = (text: string): string => `// ${text.replace(/\s+/g, ' ').trim()}`;
