/**
 * Keeps file operations and the closing of windows apart: the shell isn't safe when an editor window that was popped
 * out closes while the page writes files.
 */
import { delay } from '@foundation/async/delay';

const logPrefix = '[FileOperationsMutex]';
/** In milliseconds, as are all times here. */
const longestOperation = 15_000;
const longestClosing = 6_000;

let operationsInProgress = 0;
/** By window id: the function that stops waiting for it to close. */
const closingWindows = new Map<string, () => void>();

const log = (message: string): void => console.info(`${logPrefix} ${message}`);

/** Rejects when the operation takes too long. Operations don't wait for each other. */
export async function runFsOperationExclusively<Result>(operation: () => Promise<Result>): Promise<Result> {
  if (closingWindows.size > 0) {
    const ids = [...closingWindows.keys()].join(', ');
    log(`Waiting for ${closingWindows.size} window closing(s) (${ids}) to finish...`);
    while (closingWindows.size > 0) await delay(200);
    operationsInProgress++;
    log(`FS operation can now start (waited for window closing(s): ${ids}).`);
    await delay(100);
  } else operationsInProgress++;

  return new Promise((resolve, reject) => {
    let isAborted = false;
    const timer = setTimeout(() => {
      console.error(`${logPrefix} FS operation did not finish in 15 seconds - considering it aborted.`);
      isAborted = true;
      operationsInProgress--;
      reject(new Error('FS operation aborted after 15 seconds.'));
    }, longestOperation);

    const settle = (outcome: 'successfully' | 'with error', end: () => void) => {
      clearTimeout(timer);
      if (isAborted) {
        console.error(
          `${logPrefix} FS operation finished (${outcome}), but was considered already aborted. Ignoring.`,
        );
        return;
      }
      operationsInProgress--;
      end();
    };
    // Turns a synchronous throw into a rejection.
    (async () => operation())().then(
      (result) => settle('successfully', () => resolve(result)),
      (error) => settle('with error', () => reject(error)),
    );
  });
}

/** Whether the window may close now. */
export function tryStartWindowClosing(windowId: string): boolean {
  if (closingWindows.has(windowId)) {
    log(`Window "${windowId}" is already being closed.`);
    return true;
  }
  if (operationsInProgress > 0) {
    log(`Cannot close window "${windowId}" because ${operationsInProgress} fs operation(s) are in progress.`);
    return false;
  }
  const timer = setTimeout(() => {
    console.error(
      `${logPrefix} Window "${windowId}" is still being closed after 6 seconds. Considering it closed anyway.`,
    );
    markWindowClosed(windowId);
  }, longestClosing);
  closingWindows.set(windowId, () => clearTimeout(timer));
  log(`Closing window "${windowId}" while no fs operation(s) are in progress.`);
  return true;
}

export async function waitThenStartWindowClosing(windowId: string): Promise<void> {
  if (closingWindows.has(windowId)) return;
  if (operationsInProgress > 0)
    log(
      `Waiting for ${operationsInProgress} fs operation(s) to finish before being able to close window "${windowId}"...`,
    );
  while (operationsInProgress > 0) await delay(100);
  tryStartWindowClosing(windowId);
}

export function markWindowClosed(windowId: string): void {
  const stopWaiting = closingWindows.get(windowId);
  if (!stopWaiting) return;
  stopWaiting();
  closingWindows.delete(windowId);
  log(`Window "${windowId}" marked as closed.`);
}
