import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { claimTemporaryFolder } from './claimTemporaryFolder';

test('each window has its folder, and those of exited processes are removed', async () => {
  const shared = mkdtempSync(join(tmpdir(), 'temporary-folders-'));
  const { pid } = spawnSync(process.execPath, ['-e', '']);
  const abandoned = join(shared, `${pid}-1`);
  const foreign = join(shared, 'notes');
  for (const folder of [abandoned, foreign]) mkdirSync(folder);
  const first = await claimTemporaryFolder(shared, 1);
  writeFileSync(join(first, 'game.js'), '');
  expect(await claimTemporaryFolder(shared, 2)).not.toBe(first);
  expect([join(first, 'game.js'), foreign, abandoned].map(existsSync)).toEqual([true, true, false]);
  rmSync(shared, { recursive: true });
});
