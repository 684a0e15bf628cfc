/*
 * Runs claimForExport on real folders and links, in a new temporary folder for each test. The
 * helper describes an export of two files into one folder, and a test changes only the fields it
 * is about. Several tests claim repeatedly, because a claim that meets no obstacle writes the list
 * that the next one reads.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import { claimForExport } from './claimForExport';

let root: string;
const at = (...names: string[]) => join(root, ...names);
const claim = (changes: object = {}) =>
  claimForExport({
    folder: at('build'),
    files: [at('build', 'index.html'), at('build', 'assets', 'a.png')],
    usedFiles: [],
    trustedFolder: root,
    mayReplaceOthers: false,
    ...changes,
  });
const nothing = { links: [], others: [] };

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'claim-for-export-'));
  mkdirSync(at('elsewhere'));
  return () => rmSync(root, { recursive: true });
});

test.each(['build', 'build/index.html', 'build/assets', 'build/.kelvaro-export.json'])(
  'a link at %s is refused, also one to nothing',
  async (place) => {
    // The link takes the place of the folder itself in the first case; in the others it needs that
    // folder as its parent.
    if (place !== 'build') mkdirSync(at('build'));
    for (const target of ['elsewhere', 'missing']) {
      // The second round has to remove the link of the first, or creating the next one would fail.
      rmSync(at(place), { force: true });
      symlinkSync(at(target), at(place), 'junction');
      expect(await claim({ mayReplaceOthers: true })).toEqual({ links: [at(place)], others: [] });
    }
  },
);

test('links above the trusted folder are followed', async () => {
  symlinkSync(at('elsewhere'), at('build'), 'junction');
  // The walk up from each file stops before the trusted folder, so the link at that folder is
  // never looked at.
  expect(await claim({ trustedFolder: at('build') })).toEqual(nothing);
});

test('a file stays the property of exports once one has written it', async () => {
  expect(await claim()).toEqual(nothing);
  writeFileSync(at('build', 'index.html'), '');
  // This export doesn't include index.html, but its name stays in the list, so the next claim may
  // replace it without asking.
  expect(await claim({ files: [at('build', 'data.js')] })).toEqual(nothing);
  expect(await claim()).toEqual(nothing);
});

test('what a deleted scene has left in the game is removed, and nothing else', async () => {
  const write = (...names: string[]) => {
    mkdirSync(at(...names.slice(0, -1)), { recursive: true });
    writeFileSync(at(...names), '');
  };
  const old = ['package.json', 'assets/old.png', 'assets/used.png', 'res/icon.png'];
  // A claim only records names, so the files themselves are written afterwards.
  await claim({ files: old.map((name) => at('build', name)) });
  for (const name of [...old, 'assets/mine.png']) write('build', ...name.split('/'));
  symlinkSync(root, at('elsewhere', 'game'), 'junction');
  // The used file is given by a path through a link: it is recognised because real paths are
  // compared.
  await claim({ usedFiles: [at('elsewhere', 'game', 'build', 'assets', 'used.png'), at('missing.png')] });
  // Only old.png goes. The new export writes into assets but not into res, files directly in the
  // export folder are spared, and mine.png was never in the list.
  expect(readdirSync(at('build'), { recursive: true }).sort()).toEqual([
    '.kelvaro-export.json',
    'assets',
    join('assets', 'mine.png'),
    join('assets', 'used.png'),
    'package.json',
    'res',
    join('res', 'icon.png'),
  ]);
});

test('other files are only replaced with permission', async () => {
  mkdirSync(at('build'));
  for (const name of ['index.html', 'notes.txt']) writeFileSync(at('build', name), 'mine');
  expect(await claim()).toEqual({ links: [], others: [at('build', 'index.html')] });
  expect(existsSync(at('build', '.kelvaro-export.json'))).toBe(false);
  expect(await claim({ mayReplaceOthers: true })).toEqual(nothing);
  expect(await claim()).toEqual(nothing);
});
