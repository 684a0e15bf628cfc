/** What the build gets from Windows, on every system. */
import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';

// Wraps the filter given to `cpSync` so that both of its paths begin with `\\?\`, the Windows
// prefix for long paths: `a/b` arrives as `\\?\a/b`. A call without a filter goes through with its
// options unchanged.
vi.mock('node:fs', async (importOriginal) => {
  /** @type {typeof import('node:fs')} */
  const fs = await importOriginal();
  return {
    ...fs,
    /** @type {typeof fs.cpSync} */
    cpSync: (from, to, { filter, ...options } = {}) =>
      fs.cpSync(from, to, {
        ...options,
        ...(filter && { filter: (source, target) => filter(`\\\\?\\${source}`, `\\\\?\\${target}`) }),
      }),
  };
});
const { copyFiles } = await import('./page.mjs');
const { hasSideEffects } = await import('./runtime.mjs');

test('the built pages stay when the other files are copied beside them', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-pages-'));
  const from = join(folder, 'source');
  const to = join(folder, 'built');
  for (const place of [from, to]) {
    mkdirSync(join(place, 'res'), { recursive: true });
    // Each file holds the path of the folder it was made in, so its text tells later which copy is
    // there: `index.html` must still hold `to`, while `icon.svg` must have been overwritten with
    // `from`.
    for (const name of ['index.html', 'res/icon.svg']) writeFileSync(join(place, name), place);
  }
  copyFiles(from, to);
  const read = (/** @type {string} */ name) => readFileSync(join(to, name), 'utf8');
  expect([read('index.html'), read('res/icon.svg')]).toEqual([to, from]);
});

test.each(['/', '\\'])(
  'games leave out what they do not use of PixiJS, with "%s" in module ids',
  (separator) => {
    const isKept = (/** @type {string} */ path) =>
      hasSideEffects(`/game/node_modules/pixi.js/${path}`.replaceAll('/', separator));
    expect(isKept('lib/scene/text/Text.mjs')).toBe(false);
    expect(isKept('lib/scene/text/init.mjs')).toBe(true);
    expect(isKept('lib/index.mjs')).toBe(true);
    // An id without `pixi.js/lib/` is no module of PixiJS, so it keeps its side effects.
    expect(hasSideEffects(`C:${separator}game${separator}Runtime${separator}engine.ts`)).toBe(true);
  },
);
