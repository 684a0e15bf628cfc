import { expect, test } from 'vitest';
import { parseBBCode } from './bbCode';

const isColor = (text: string) => /^(red|rgb)/.test(text);
const [bold, italic] = [{ fontWeight: 'bold' }, { fontStyle: 'italic' }];

test.each([
  [
    'a[B]b[/b]c',
    [
      ['a', {}],
      ['b', bold],
      ['c', {}],
    ],
    [],
  ],
  [
    '[b]a[i]b[/b]c',
    [
      ['a', bold],
      ['b', { ...bold, ...italic }],
      ['c', italic],
    ],
    [],
  ],
  [
    '[size=9]a[size=30]b[/size]c',
    [
      ['a', { fontSize: 9 }],
      ['b', { fontSize: 30 }],
      ['c', { fontSize: 9 }],
    ],
    [],
  ],
  ['[color=1;2;3]a', [['a', { fill: 'rgb(1,2,3)' }]], []],
  ['items[0] [key] [constructor] <b>', [['items[0] [key] [constructor] <b>', {}]], []],
  [
    '[color=red][color=blurple]a[/color]b[/i]',
    [
      ['a', { fill: 'red' }],
      ['b', { fill: 'red' }],
    ],
    ['[color=blurple]'],
  ],
  ['[size=1e9]a', [['a', {}]], ['[size=1e9]']],
])('%s', (source, runs, invalidTags) => {
  expect(parseBBCode(source, isColor)).toEqual({
    runs: runs.map(([text, style]) => ({ text, style })),
    invalidTags,
  });
});

test('a text of many tags is read at once', { timeout: 10_000 }, () => {
  const tags = '[b]'.repeat(300_000);
  expect(parseBBCode(`${tags}a`, isColor).runs).toEqual([{ text: 'a', style: bold }]);
});
