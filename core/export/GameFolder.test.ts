import { expect, test } from 'vitest';
import { safeFileName } from './GameFolder';

test.each([
  ['hero run.png', 'hero_run.png'],
  ['..', '_'],
  ['.', '_'],
  ['../up.png', '.._up.png'],
  [`${'a'.repeat(400)}.png`, `${'a'.repeat(116)}.png`],
])('any name of a resource gives a file name: %#', (name, fileName) => {
  expect(safeFileName(name)).toBe(fileName);
});
