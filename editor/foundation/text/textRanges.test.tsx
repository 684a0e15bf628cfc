import { expect, it } from 'vitest';
import { getTextMatchRanges, mergeTextRanges, type TextRange } from './textRanges';

/** "0-3 match": where a range lies, and its class. */
const short = ({ startIndex, endIndex, props, children }: TextRange): string =>
  [`${startIndex}-${endIndex}`, props.className, children && `(${children.map(short).join(', ')})`]
    .filter(Boolean)
    .join(' ');

const range = (startIndex: number, endIndex: number, className?: string): TextRange => ({
  startIndex,
  endIndex,
  props: className ? { className } : {},
  key: `${startIndex}`,
});

it.each([
  ['axb a.b', 'a.b', false, ['0-4', '4-7 match']],
  ['player PLAYER', ' Player ', false, ['0-6 match', '6-7', '7-13 match']],
  ['player PLAYER', 'Player', true, ['0-13']],
  ['anything', '  ', false, []],
])('"%s" searched for "%s"', (text, search, matchCase, expected) => {
  expect(getTextMatchRanges(text, search, { matchCase, className: 'match' }).map(short)).toEqual(expected);
});

it('cuts matches at the boundaries of the colours that they cross', () => {
  const colours = [range(0, 5, 'number'), range(5, 10, 'operator')];
  const matches = [range(0, 3), range(3, 7, 'match'), range(7, 10)];
  expect(mergeTextRanges(colours, matches).map(short)).toEqual([
    '0-5 number (0-3, 3-5 match)',
    '5-10 operator (5-7 match, 7-10)',
  ]);
  expect(mergeTextRanges([range(0, 2), range(2, 4), range(4, 6)], [range(0, 6, 'match')]).map(short)).toEqual(
    ['0-2 (0-2 match)', '2-4 (2-4 match)', '4-6 (4-6 match)'],
  );
});
