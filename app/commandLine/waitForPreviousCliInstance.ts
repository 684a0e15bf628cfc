import { readFileSync, rmSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import type { Application } from '@shell/api';
import type { Log } from '../log';
import { isProcessAlive } from './isProcessAlive';

const pollInterval = 250;

/**
 * Two processes that share the user data compete for the page's storage, and the second would run signed out: so a run
 * from the command line waits for the one before it, which may still be exiting.
 */
export async function waitForPreviousCliInstance({
  app,
  log,
  timeoutMs,
}: {
  app: Pick<Application, 'getPath' | 'on'>;
  log: Log;
  timeoutMs: number;
}): Promise<void> {
  const folder = app.getPath('userData');
  const lockFile = join(folder, 'cli-instance.lock');
  const readLock = (): number | null => {
    try {
      const processId = Number(readFileSync(lockFile, 'utf8'));
      return Number.isInteger(processId) && processId !== process.pid ? processId : null;
    } catch {
      return null;
    }
  };

  const start = Date.now();
  let previous = readLock();
  let waitedFor: number | null = null;
  while (previous !== null && isProcessAlive(previous)) {
    waitedFor = previous;
    if (Date.now() - start > timeoutMs) {
      log.warn(
        `Previous CLI instance (pid ${previous}) still alive after ${timeoutMs}ms: starting anyway (the session may not be available).`,
      );
      break;
    }
    await delay(pollInterval);
    previous = readLock();
  }
  if (waitedFor !== null)
    log.info(`Waited ${Date.now() - start}ms for the previous CLI instance (pid ${waitedFor}) to exit.`);

  await mkdir(folder, { recursive: true });
  await writeFile(lockFile, String(process.pid));
  app.on('quit', () => {
    if (readLock() === null) rmSync(lockFile, { force: true });
  });
}
