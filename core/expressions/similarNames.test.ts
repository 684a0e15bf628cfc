/*
 * Checks which name of a fixed list is found for a typed one, if any: `Liver2` is two edits away
 * from `Lives`, one too many for its six letters.
 */
import { expect, test } from 'vitest';
import { findSimilarName } from './similarNames';

const names = ['Score', 'ScoreText', 'Lives', 'X', 'Y', 'Jumper::CurrentSpeed', 'Player.Angle'];

test.each([
  ['score', 'Score'],
  ['Scoer', 'Score'],
  ['Scores', 'Score'],
  ['ScoreTxt', 'ScoreText'],
  ['x', 'X'],
  ['Curr', 'Jumper::CurrentSpeed'],
  ['CurentSpeed', 'Jumper::CurrentSpeed'],
  ['angle', 'Player.Angle'],
  // Other names, or no suggestion
  ['Z', undefined],
  ['Liver2', undefined],
  ['Gold', undefined],
  ['', undefined],
])('who types %j means %j', (typed, meant) => {
  expect(findSimilarName(typed, names)).toBe(meant);
});
