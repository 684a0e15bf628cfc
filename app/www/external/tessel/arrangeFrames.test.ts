/*
 * Checks how matchFrames pairs images with stored frames: each expected number is the index of the
 * frame for the image at that position, or -1.
 */
import { expect, test } from 'vitest';
import { matchFrames } from './arrangeFrames';

/** Of 'Hero=1' the content is 1. Others have changed since they were stored. */
const read = (text: string, unknown: string) => {
  // Without '=' the hash becomes 'stored' or 'current', which never agree, so only names can
  // match.
  const [name, hash = unknown] = text.split('=');
  return { name: name!, hash };
};

// In the fourth row the third A gets -1, as both stored ones are taken.
test.each([
  ['one removed and one added', ['A', 'B', 'C'], ['A', 'C', 'D'], [0, 2, -1]],
  ['another order', ['A', 'B', 'C'], ['C', 'A', 'B'], [2, 0, 1]],
  ['a new drawing, which had no name when it was saved', [''], ['Hero'], [0]],
  ['an image that is used twice', ['A', 'A', 'B'], ['A', 'B', 'A', 'A'], [0, 2, 1, -1]],
  ['names that have moved on', ['A=1', 'B=2', 'C=3'], ['B=1', 'C=2', 'D=3'], [0, 1, 2]],
  ['renamed images', ['A=1', 'B=2', 'C=3'], ['Hero=1', 'C=3', 'Villain=2'], [0, 2, 1]],
])('stored frames find their images: %s', (_, stored, images, places) => {
  const frames = stored.map((text) => read(text, 'stored'));
  const current = images.map((text) => read(text, 'current'));
  expect(matchFrames(frames, current)).toEqual(places);
});
