/*
 * Checks which links parseDeepLink accepts against a temporary templates folder, and how
 * extractDeepLinksFromArgs splits positional values. The folder is filled once, while the module
 * loads, and the cases in the table only read it.
 */
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { extractDeepLinksFromArgs, parseDeepLink } from './parseDeepLink';

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-templates-'));
const longSlug = 'a'.repeat(64);
// The last three break the length or pattern rule yet exist on disk, so only that rule can refuse
// them, not the lookup of the file.
for (const slug of ['blank-2d', longSlug, `${longSlug}a`, 'Blank', 'blank--2d']) {
  mkdirSync(join(folder, slug));
  writeFileSync(join(folder, slug, `${slug}.json`), '{}');
}

test.each([
  ['kelvaro://open', { templateSlug: null }],
  ['KELVARO://OPEN/', { templateSlug: null }],
  ['kelvaro:///Open/', { templateSlug: null }],
  ['kelvaro://open?template=blank-2d', { templateSlug: 'blank-2d' }],
  [`kelvaro://open?template=${longSlug}`, { templateSlug: longSlug }],
  [`kelvaro://open?template=${longSlug}a`, null],
  ['kelvaro://open?template=Blank', null],
  ['kelvaro://open?template=blank--2d', null],
  ['kelvaro://open?template=missing', null],
  ['kelvaro://open?template=', null],
  ['kelvaro://open?template=..%2Fblank-2d', null],
  ['kelvaro://close', null],
  ['https://open', null],
  ['kelvaro', null],
])('%s', (url, expected) => {
  expect(parseDeepLink(url, folder)).toEqual(expected);
});

test('links are taken out of the positional values', () => {
  const args = { _: ['game.json', 'Kelvaro://open', 'other.json'] };
  expect(extractDeepLinksFromArgs(args)).toEqual(['Kelvaro://open']);
  // The call replaces the list inside args, so it has to come before this check.
  expect(args._).toEqual(['game.json', 'other.json']);
  expect(extractDeepLinksFromArgs(null)).toEqual([]);
});
