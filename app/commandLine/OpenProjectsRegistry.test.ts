/*
 * Exercises the registry through real files in a fresh temporary folder. One registry object
 * records what its windows have open and a second one reads it back from disk, so the first test
 * follows the whole path from setting an identifier to the removal of the file. The table then
 * checks how single identifiers are normalized.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { expect, test } from 'vitest';
import { normalizeFileIdentifier, OpenProjectsRegistry } from './OpenProjectsRegistry';

test('every process sees what the windows of the running ones have open', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-registry-'));
  // Both objects share this process's pid and so the same file. Only the first writes; the second
  // has no windows and just reads.
  const [own, other] = [new OpenProjectsRegistry(folder), new OpenProjectsRegistry(folder)];
  own.setWindowFileIdentifier(1, '/games/./first.json');
  own.setWindowFileIdentifier(2, '/games/second.json');
  expect(own.getWindowFileIdentifier(1)).toBe('/games/./first.json');
  expect(other.readOpenProjectFileIdentifiers()).toEqual([
    resolve('/games/first.json'),
    resolve('/games/second.json'),
  ]);

  // No process has this pid, so the name is filtered out before its content counts.
  writeFileSync(join(folder, 'open-projects', '999999999.json'), '["/games/of-the-dead.json"]');
  own.clearWindowFileIdentifier(1);
  own.setWindowFileIdentifier(2, null);
  expect(other.readOpenProjectFileIdentifiers()).toEqual([]);
});

test.each([
  ['', 'linux', null],
  ['https://example.test/Game.json', 'linux', 'https://example.test/Game.json'],
  ['/Games/Game.json', 'linux', resolve('/Games/Game.json')],
  ['/Games/Game.json', 'win32', resolve('/Games/Game.json').toLowerCase()],
])('"%s" on %s', (identifier, platform, expected) => {
  expect(normalizeFileIdentifier(identifier, platform)).toBe(expected);
});
