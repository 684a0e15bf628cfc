import { expect, test } from 'vitest';
import { randomInRange } from '../random';
import { Variable } from '../variables/Variable';
import * as text from './text';
import { forEachChild } from './variables';

test('characters are counted as players see them', () => {
  const flag = '\u{1f1e9}\u{1f1ea}';
  const heart = '\u2764\ufe0f';
  const accent = 'e\u0301';
  const line = `${flag}${heart}${accent}!`;
  expect([0, 1, 2, 3].map((position) => text.getCharacter(line, position))).toEqual([
    flag,
    heart,
    accent,
    '!',
  ]);
  expect([text.getLength(line), text.find(line, '!'), text.getPart(line, 1, 2)]).toEqual([
    4,
    3,
    heart + accent,
  ]);
});

test('numbers are written without the error of calculations', () => {
  const written = [0.1 + 0.2, 1.1 * 3, 2 ** 53 - 1, 12345678901.25, 1 / 3, -2.5].map(text.numberToText);
  expect(written).toEqual(['0.3', '3.3', '9007199254740991', '12345678901.25', '0.33333333333', '-2.5']);
  const change = (value: number, by: number, times: number) =>
    Array.from({ length: times }).reduce<number>((sum) => sum + by, value);
  const changed = [change(0, 0.1, 5000), change(1e6, 0.1, 5000), change(1, -0.1, 10)];
  expect(changed.map(text.numberToText)).toEqual(['500', '1000500', '0']);
  expect([0.1 + 0.2, 1e21].map(text.largeNumberToText)).toEqual(['0.3', '1000000000000000000000']);
  const price = new Variable();
  price.setNumber(0.1 * 3);
  expect([price.getAsString(), price.getAsNumber()]).toEqual(['0.3', 0.1 * 3]);
});

test.each([
  [1, 6, [1, 2, 3, 4, 5, 6]],
  [3, 1, [1, 2, 3]],
  [0, 2.5, [0, 1, 2]],
  [0.5, 2, [1, 2]],
])('a random number from %s to %s is whole, and one of those between', (from, to, expected) => {
  const seen = new Set(Array.from({ length: 500 }, () => randomInRange(from, to)));
  expect([...seen].sort()).toEqual(expected);
});

test('a loop can remove what it finds from its array', () => {
  const bag = new Variable();
  for (const item of ['potion', 'potion', 'sword', 'potion']) bag.push(item);
  const [item, position] = [new Variable(), new Variable()];
  forEachChild(bag, item, position, () => {
    if (item.getAsString() === 'potion') bag.removeAt(position.getAsNumber());
  });
  expect(bag.toObject()).toEqual(['sword']);
});
