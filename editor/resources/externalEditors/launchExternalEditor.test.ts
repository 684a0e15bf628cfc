import { expect, it } from 'vitest';
import { findMissingFrames } from './launchExternalEditor';

it.each([
  ['frames of which nothing is stored', 'AbCd', {}, 'BD'],
  ['no frame with stored layers', 'AbCd', { resourceNames: ['D', 'B'] }, ''],
  ['a frame that was duplicated since', 'bb', { resourceNames: ['B'] }, 'B'],
  ['all when the stored data is damaged', 'b', { resourceNames: 'B' }, 'B'],
])('misses %s', (_, frames, stored, missing) => {
  // Lower case: the file can't be read.
  const resources = [...frames].map((frame) => ({
    name: frame.toUpperCase(),
    dataUrl: frame === frame.toUpperCase() ? 'data:,' : '',
  }));
  expect(findMissingFrames(resources, stored).join('')).toBe(missing);
});
