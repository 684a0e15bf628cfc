/*
 * Pins down which names and paths the sanitizers return, and how long a slug may get.
 */
import { expect, it } from 'vitest';
import { sanitizeFileName, sanitizeFilePath } from './fileNames';
import { slugify } from './slugify';

it.each([
  ['what? now: #1', 'what_ now_ _1'],
  ['a/b\\c', 'a_b_c'],
  ['CON.txt', '_'],
  ['console.txt', 'console.txt'],
  ['...', '_'],
  ['report. ', 'report_'],
  ['a\tb', 'a_b'],
  ['Ünïcode 名前.png', 'Ünïcode 名前.png'],
])('%j is saved as the file %s', (text, name) => {
  expect(sanitizeFileName(text)).toBe(name);
});

// Device names count only when they are the whole path: after a folder, "con" stays.
it.each([
  ['a\\b\\c?.png', 'a/b/c_.png'],
  ['folder/con', 'folder/con'],
  ['con.d/a.png', 'con.d/a.png'],
  ['../../etc/passwd', '_/_/etc/passwd'],
  ['/etc/passwd', 'etc/passwd'],
  ['\\\\host\\share', 'host/share'],
  ['a/../../b', 'a/_/_/b'],
])('%j is saved under the path %s, which stays in its folder', (text, path) => {
  expect(sanitizeFilePath(text)).toBe(path);
});

it('shortens long names to what every disk takes, in any script', () => {
  // These letters take 1, 3 and 4 bytes in UTF-8, so a limit counted in characters would fail
  // here. The suffix needs 7 of the 255 bytes.
  for (const letter of ['x', '宮', '𠮷'])
    expect(new TextEncoder().encode(`${slugify(letter.repeat(300))}12.json`).length).toBeLessThanOrEqual(255);
});
