/*
 * Claims folders for windows in a real shared folder that is new for each test. The module
 * remembers its claims beyond a test, but by paths that start with the shared folder, so one
 * test's claims are never returned to another.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, rmSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { claimTemporaryFolder, removeTemporaryFolders } from './claimTemporaryFolder';

let shared: string;
const claim = (windowId: number) => claimTemporaryFolder(shared, 'VNTMP-7-', windowId);

beforeEach(() => {
  shared = mkdtempSync(join(tmpdir(), 'temporary-folders-'));
});
afterEach(() => rmSync(shared, { recursive: true }));

test('each window has its folder, which others can neither read nor foresee', async () => {
  const first = await claim(1);
  writeFileSync(join(first, 'game.js'), '');
  expect(statSync(first).mode & 0o777).toBe(0o700);
  expect(first).toMatch(/-\w{6}$/);
  expect(await claim(2)).not.toBe(first);
  expect(await claim(1)).toBe(first);
  // Window 11 shows that the whole number is compared: its folder must outlast the removal for
  // window 1.
  const other = await claim(11);
  await removeTemporaryFolders(1);
  expect([first, other].map(existsSync)).toEqual([false, true]);
  mkdirSync(first);

  // Another user's link in its place.
  rmSync(first, { recursive: true });
  symlinkSync(shared, first);
  expect(await claim(1)).not.toBe(first);
});

test('the folders of exited processes are removed, and nothing that a link leads to', async () => {
  // The child has exited when spawnSync returns, so its id stands for a process that is gone.
  const { pid } = spawnSync(process.execPath, ['-e', '']);
  // Only the first two names continue with a process id, a window id and six characters; the third
  // shares just the beginning.
  const [abandoned, link, foreign, documents] = [
    `VNTMP-7-${pid}-1-abcdef`,
    `VNTMP-7-${pid}-2-abcdef`,
    `VNTMP-7-notes-${pid}`,
    'documents',
  ].map((name) => join(shared, name)) as [string, string, string, string];
  for (const folder of [abandoned, foreign, documents]) mkdirSync(folder);
  writeFileSync(join(documents, 'letter.txt'), '');
  symlinkSync(documents, link);
  symlinkSync(documents, join(abandoned, 'inner'));
  // A new claim for any window also clears the leftovers before it resolves.
  await claim(3);
  expect([abandoned, foreign, join(documents, 'letter.txt')].map(existsSync)).toEqual([false, true, true]);
});
