/*
 * Checks that whenChanged runs its step again after a watched file or an environment variable with
 * the given prefix has changed, and skips it while nothing has.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { whenChanged } from './upToDate.mjs';

test('a step runs again once a file or a setting that it reads has changed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'up-to-date-'));
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  });
  const settings = join(folder, '.env');
  // Each expectation awaits two runs: the first must notice the change, the second must find the
  // stamp up to date.
  const hasRun = () => whenChanged(join(folder, 'stamp'), [settings, '$KELVARO_TEST_'], () => {});
  expect([await hasRun(), await hasRun()]).toEqual([true, false]);
  writeFileSync(settings, 'A=1');
  expect([await hasRun(), await hasRun()]).toEqual([true, false]);
  vi.stubEnv('KELVARO_TEST_URL', 'https://services.example');
  expect([await hasRun(), await hasRun()]).toEqual([true, false]);
  vi.stubEnv('KELVARO_TEST_URL', '');
  expect([await hasRun(), await hasRun()]).toEqual([true, false]);
});
