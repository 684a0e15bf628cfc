import * as fs from 'node:fs/promises';
import { setTimeout as delay } from 'node:timers/promises';

/** What Windows answers while an antivirus program, an indexer or a cloud folder has a file open. */
const busyCodes = ['EPERM', 'EACCES', 'EBUSY', 'ENOTEMPTY'];

/** In milliseconds. */
const pauses = [20, 50, 100, 200, 400, 800, 1600];

async function retryWhileBusy(change: () => Promise<void>): Promise<void> {
  for (const pause of process.platform === 'win32' ? pauses : [])
    try {
      return await change();
    } catch (error) {
      if (!busyCodes.includes((error as NodeJS.ErrnoException).code ?? '')) throw error;
      await delay(pause);
    }
  return change();
}

export const rename = (source: string, destination: string): Promise<void> =>
  retryWhileBusy(() => fs.rename(source, destination));

/** Removes a file, or a folder with all that is in it. Nothing has to be there. */
export const remove = (path: string): Promise<void> =>
  retryWhileBusy(() => fs.rm(path, { recursive: true, force: true, maxRetries: 2 }));
