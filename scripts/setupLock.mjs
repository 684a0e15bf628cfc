/** Installing and building write the same files, whoever starts them: only one process at a time does. */
import { mkdirSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';

/** In milliseconds. The holder shows as often as this that it is still there, whatever process id it has. */
const heartbeat = 2000;
const longestSilence = 15 * heartbeat;

/**
 * Not one that was released just now: somebody else may have it already.
 * @param {string} lock
 */
const isAbandoned = (lock) =>
  Date.now() - (statSync(lock, { throwIfNoEntry: false })?.mtimeMs ?? Date.now()) > longestSilence;

/**
 * Keeps the lock from expiring, also for a build that goes on after its starter was killed.
 * @param {string} lock
 */
export const showProgress = (lock) =>
  setInterval(() => {
    try {
      utimesSync(lock, new Date(), new Date());
    } catch {
      // Somebody has removed the folder.
    }
  }, heartbeat).unref();

/**
 * @template Result
 * @param {string} lock the lock's file
 * @param {() => Promise<Result>} act must not block this process for long
 * @returns {Promise<Result>}
 */
export async function withSetupLock(lock, act) {
  mkdirSync(dirname(lock), { recursive: true });
  for (let hasTold = false; ; ) {
    try {
      writeFileSync(lock, '', { flag: 'wx' });
      break;
    } catch (error) {
      if (/** @type {NodeJS.ErrnoException} */ (error).code !== 'EEXIST') throw error;
    }
    if (isAbandoned(lock)) rmSync(lock, { force: true });
    else {
      if (!hasTold) console.log('Waiting for another start, which is installing or building...');
      hasTold = true;
      await delay(200);
    }
  }
  const beat = showProgress(lock);
  const release = () => rmSync(lock, { force: true });
  process.once('exit', release);
  try {
    return await act();
  } finally {
    clearInterval(beat);
    process.off('exit', release);
    release();
  }
}
