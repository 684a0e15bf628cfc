/*
 * Runs withSetupLock against a real lock file in a new temporary folder, first with two callers at
 * once and then with a lock that nobody renews.
 */
import { existsSync, mkdtempSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { withSetupLock } from './setupLock.mjs';

test('one at a time sets up, the others say that they wait, and a lock that was left behind expires', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const lock = join(mkdtempSync(join(tmpdir(), 'kelvaro-setup-')), 'dist', '.building');
  let running = 0;
  const act = async () => {
    // Fails if both callers are ever inside together.
    expect(++running).toBe(1);
    await new Promise((resolve) => setTimeout(resolve, 50));
    running--;
  };
  // The second caller finds the file and tries again after 200 ms, when the 50 ms of the first are
  // over.
  await Promise.all([withSetupLock(lock, act), withSetupLock(lock, act)]);
  expect(log.mock.calls.flat()).toEqual([expect.stringContaining('Waiting for another start')]);
  expect(existsSync(lock)).toBe(false);

  // Of a process that was killed, and whose id another one has by now.
  writeFileSync(lock, String(process.pid));
  // In seconds, as utimesSync expects: 60 is beyond the 30 seconds of silence that the lock
  // allows.
  const longAgo = Date.now() / 1000 - 60;
  utimesSync(lock, longAgo, longAgo);
  await withSetupLock(lock, act);
  // Still the one message from before: an expired lock is removed without waiting.
  expect(log).toHaveBeenCalledTimes(1);
});
