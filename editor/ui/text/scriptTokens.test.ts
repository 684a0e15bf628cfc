/*
 * Checks the tokenizer with short scripts, whose tokens are written as 'type:text' for each line.
 * It also checks that the tokens add up to the script again, and that long runs of opening marks
 * and backslashes come through whole.
 */
import { expect, it } from 'vitest';
import { tokenizeScriptCode } from './scriptTokens';

/**
 * Leaves out whitespace to keep the expected lines short, so an empty line becomes ''.
 */
const show = (code: string): string[] =>
  tokenizeScriptCode(code).map((line) =>
    line
      .filter(({ type }) => type !== 'whitespace')
      .map(({ type, text }) => `${type}:${text}`)
      .join(' '),
  );

// Some results are simplifications to keep in mind: an exponent needs a small 'e', so '2E3' splits
// into a number and an identifier, and '.5' starts with punctuation.
it.each<[string, string[]]>([
  ['await x // y', ['keyword:await identifier:x comment:// y']],
  ['a/* b\nc\nd*/ 1', ['identifier:a comment:/* b', 'comment:c', 'comment:d*/ number:1']],
  ['/*/ a\nb*/c', ['comment:/*/ a', 'comment:b*/ identifier:c']],
  ['`a\\`\nb #{1}`+`c`', ['string:`a\\`', 'string:b #{1}` operator:+ string:`c`']],
  ['`\nb\n\nc`', ['string:`', 'string:b', '', 'string:c`']],
  ['"a\\"b" \'c\nd', ['string:"a\\"b" string:\'c', 'identifier:d']],
  ["'a\\", ["string:'a\\"]],
  ['1.5e-3 0xFF 2E3 .5', ['number:1.5e-3 number:0xFF number:2 identifier:E3 punctuation:. number:5']],
  [
    'a>>>=b<<c**d?.e',
    [
      'identifier:a operator:>>> operator:= identifier:b operator:< operator:< identifier:c operator:* operator:* identifier:d operator:? punctuation:. identifier:e',
    ],
  ],
  ['null #é😀', ['boolean:null plain:# plain:é plain:😀']],
  ['', ['']],
])('tokenizes %j', (code, lines) => {
  expect(show(code)).toEqual(lines);
  // Covers the whitespace that `show` hides: no character may get lost.
  const text = tokenizeScriptCode(code).map((line) => line.map((token) => token.text).join(''));
  expect(text.join('\n')).toBe(code);
});

it('takes a time that grows with the length of a line', () => {
  for (const line of ['`'.repeat(20_000), '\\'.repeat(20_000), '/*'.repeat(10_000), '"\\'.repeat(10_000)])
    expect(
      tokenizeScriptCode(line)[0]!
        .map(({ text }) => text)
        .join(''),
    ).toBe(line);
});
