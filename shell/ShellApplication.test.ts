/*
 * Runs two applications in one process that compete for the same lock, to show how passing a
 * message differs from holding the lock.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { ShellApplication } from './ShellApplication';

test('only who asks for the lock becomes the instance to which others pass what they were started for', async () => {
  // A new folder keeps the lock apart from those of other runs.
  vi.stubEnv('KELVARO_USER_DATA', mkdtempSync(join(tmpdir(), 'kelvaro-instances-')));
  const [command, editor] = ['command', 'editor'].map(
    (name) =>
      new ShellApplication(
        { name, isPackaged: true, platform: process.platform, launchCommand: [], endProcess() {} },
        { closeWindows: () => false, end: async () => {} },
      ),
  );
  expect(await command!.passToRunningInstance('first')).toBeNull();
  // Null here also shows that the first call released the lock it took.
  expect(await editor!.requestSingleInstanceLock('second')).toBeNull();
  editor!.on('second-instance', ({ data, answer }) => answer(`done: ${data}`));
  expect(await command!.passToRunningInstance('third')).toEqual({ answer: 'done: third' });
  editor!.quit();
  vi.unstubAllEnvs();
});
