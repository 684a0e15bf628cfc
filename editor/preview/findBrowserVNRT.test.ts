// @vitest-environment happy-dom
import { readdirSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { findBrowserVNRT } from './findBrowserVNRT';

// The folder on disk is the reference: a template that `findBrowserVNRT` doesn't return for its
// target fails the test. The result may hold more, such as a licence from another folder.
test.each([
  ['electron', 'Electron'],
  ['cordova', 'Cordova'],
  ['facebook-instant-games', 'FacebookInstantGames'],
] as const)('exports for %s find all of their templates', async (target, folder) => {
  // One answer serves the index and the templates alike, so the root ends with the version, `/1`.
  vi.stubGlobal('fetch', async () => new Response('{"version":"1"}'));
  const { vnrtRoot, filesContent } = await findBrowserVNRT(target);
  const templates = readdirSync(`Runtime/templates/${folder}`);
  expect(filesContent.map(({ filePath }) => filePath)).toEqual(
    expect.arrayContaining(templates.map((name) => `${vnrtRoot}/Runtime/${folder}/${name}`)),
  );
});
