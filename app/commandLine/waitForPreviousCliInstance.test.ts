/*
 * Runs the wait against a real child process and a real lock file in a temporary folder. Both
 * tests put the child's process id in the lock before they wait, then emit "quit" to see whether
 * the file goes or stays.
 */
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createTestProcess, RecordingShell } from '../testing/RecordingShell';
import { waitForPreviousCliInstance } from './waitForPreviousCliInstance';

function setUp(lockedBy: number) {
  const { shell, log, logged } = createTestProcess(
    new RecordingShell('linux', mkdtempSync(join(tmpdir(), 'kelvaro-cli-'))),
  );
  const folder = shell.app.getPath('userData');
  const lockFile = join(folder, 'cli-instance.lock');
  mkdirSync(folder, { recursive: true });
  writeFileSync(lockFile, String(lockedBy));
  const wait = (timeoutMs: number) => waitForPreviousCliInstance({ app: shell.app, log, timeoutMs });
  return { shell, logged, lockFile, wait };
}

function startSleeper() {
  // The interval keeps the child alive until it is killed.
  const sleeper = spawn(process.execPath, ['-e', 'setInterval(() => {}, 1000)']);
  onTestFinished(() => void sleeper.kill());
  return sleeper;
}

test('a run waits for the one before it, and leaves no lock behind', async () => {
  const sleeper = startSleeper();
  const { shell, logged, lockFile, wait } = setUp(sleeper.pid!);
  const waiting = wait(10_000);
  // Falls within the first pause of 250ms, so the wait has seen a live process before it ends.
  setTimeout(() => sleeper.kill('SIGKILL'), 100);
  await waiting;
  expect(logged[0]).toMatch(/^Waited \d+ms for the previous CLI instance/);
  expect(readFileSync(lockFile, 'utf8')).toBe(String(process.pid));
  shell.events.emit('quit', 0);
  expect(existsSync(lockFile)).toBe(false);
});

test('it does not wait forever, and leaves the lock of a later run alone', async () => {
  const sleeper = startSleeper();
  const { shell, logged, lockFile, wait } = setUp(sleeper.pid!);
  // The limit must be exceeded, not just reached: within the same millisecond, one more pause
  // comes first.
  await wait(0);
  expect(logged[0]).toContain('still alive after 0ms');
  // Process id 1 isn't this process's own, so the quit handler keeps the file.
  writeFileSync(lockFile, '1');
  shell.events.emit('quit', 0);
  expect(readFileSync(lockFile, 'utf8')).toBe('1');
});
