import { renameSync, writeFileSync } from 'node:fs';
import * as fs from 'node:fs/promises';
import { setTimeout as delay } from 'node:timers/promises';

/** What Windows answers while an antivirus program, an indexer or a cloud folder has a file open. */
const busyCodes = ['EPERM', 'EACCES', 'EBUSY', 'ENOTEMPTY'];

const isBusy = (error: unknown): boolean => busyCodes.includes((error as NodeJS.ErrnoException).code ?? '');

/** In milliseconds. */
const getPauses = (): number[] => (process.platform === 'win32' ? [20, 50, 100, 200, 400, 800, 1600] : []);

async function retryWhileBusy(change: () => Promise<void>): Promise<void> {
  for (const pause of getPauses())
    try {
      return await change();
    } catch (error) {
      if (!isBusy(error)) throw error;
      await delay(pause);
    }
  return change();
}

export const rename = (source: string, destination: string): Promise<void> =>
  retryWhileBusy(() => fs.rename(source, destination));

/** Removes a file, or a folder with all that is in it. Nothing has to be there. */
export const remove = (path: string): Promise<void> =>
  retryWhileBusy(() => fs.rm(path, { recursive: true, force: true, maxRetries: 2 }));

/** For the program's own small files, which no other user can read. */
export function writeAtOnce(path: string, text: string): void {
  writeFileSync(`${path}.new`, text, { mode: 0o600 });
  for (const pauses = getPauses(); ; )
    try {
      renameSync(`${path}.new`, path);
      return;
    } catch (error) {
      const pause = pauses.shift();
      if (pause === undefined || !isBusy(error)) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pause);
    }
}
