/*
 * Checks safeFileName: exact results for ASCII edge cases, but just distinctness and allowed
 * characters where hashes replace the text.
 */
import { expect, test } from 'vitest';
import { safeFileName } from './GameFolder';

// The cut keeps the last 120 characters, so 116 letters stay before ".png".
test.each([
  ['hero run.png', 'hero_run.png'],
  ['', 'x'],
  ['..', 'x_'],
  ['../up.png', 'x.._up.png'],
  ['_Idle.png', 'x_Idle.png'],
  [`${'a'.repeat(400)}.png`, `${'a'.repeat(116)}.png`],
])('any name of a resource gives a file name: %#', (name, fileName) => {
  expect(safeFileName(name)).toBe(fileName);
});

test('names in other scripts stay apart, and are left out by no web host', () => {
  const names = ['メニュー', 'ゲーム', 'Écran.png', 'écran.png', '走る 1.png'].map(safeFileName);
  expect(new Set(names).size).toBe(names.length);
  for (const name of names) expect(name).toMatch(/^[a-z\d][\w.]*$/);
});
