/*
 * Checks which name follows a taken one, including leading zeros, minus signs, prefixes and
 * numbers near the limit of exact integers, and how many tries the search takes.
 */
import { expect, it, vi } from 'vitest';
import { generateUniqueName } from './generateUniqueName';

it.each<[string, string[], string, string]>([
  ['Object', [], '', 'Object'],
  ['Object', ['Object', 'Object2'], '', 'Object3'],
  ['Player2', ['Player2'], '', 'Player3'],
  ['Level 1', ['Level 1'], '', 'Level2'],
  ['World 1-1', ['World 1-1'], '', 'World 1-2'],
  ['Agent007', ['Agent007'], '', 'Agent008'],
  ['Id9007199254740992', ['Id9007199254740992'], '', 'Id9007199254740993'],
  [
    'Id9007199254740990',
    ['Id9007199254740990', 'Id9007199254740991', 'Id9007199254740992'],
    '',
    'Id9007199254740993',
  ],
  ['Score', ['Score'], 'CopyOf', 'CopyOfScore'],
  ['Score', ['Score', 'CopyOfScore'], 'CopyOf', 'CopyOfScore2'],
])('%s, while %j are taken, with prefix "%s", becomes %s', (name, taken, prefix, expected) => {
  expect(generateUniqueName(name, (candidate) => taken.includes(candidate), prefix)).toBe(expected);
});

it('needs few tries among thousands of equal names', () => {
  const isTaken = vi.fn((name: string) => name === 'Tree' || Number(name.slice(4)) <= 5000);
  expect(generateUniqueName('Tree', isTaken)).toBe('Tree5001');
  // It takes 126: one for "Tree", 100 for the numbers 2 to 101, 13 with doubling steps from 102 to
  // 8292, and 12 that halve the gap between 4196 and 8292.
  expect(isTaken.mock.calls.length).toBeLessThan(200);
});
