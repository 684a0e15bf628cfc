/*
 * How pieces of JavaScript are put together. Code is text everywhere in this folder; the only rule is that binary
 * operators stand between blanks.
 */

export const textCode = (text: string): string => JSON.stringify(text);

/** Code as a part of a calculation: in parentheses when it is one itself. */
export function grouped(code: string): string {
  let depth = 0;
  for (let position = 0; position < code.length; position++) {
    const sign = code[position];
    if (sign === '"') position = endOfText(code, position);
    else if (sign === '(' || sign === '[' || sign === '{') depth++;
    else if (sign === ')' || sign === ']' || sign === '}') depth--;
    else if (sign === ' ' && depth === 0) return `(${code})`;
  }
  return code;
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
  const group = grouped(test);
  return group === test && test.startsWith('!') ? test.slice(1) : `!${group}`;
}

/** Moves lines to the right. Generated code has no text that goes over several lines. */
export const indented = (code: string, depth = 1): string => code.replace(/^(?=.)/gm, '  '.repeat(depth));

export const commentCode = (text: string): string => `// ${text.replace(/\s+/g, ' ').trim()}`;
