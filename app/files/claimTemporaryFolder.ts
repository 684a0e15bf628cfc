import { mkdir, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { isProcessAlive } from '../commandLine/isProcessAlive';

/**
 * Gives a window a folder of its own in a folder that all windows and processes of a person share, and removes what
 * processes left there that have ended.
 */
export async function claimTemporaryFolder(sharedFolder: string, windowId: number): Promise<string> {
  await mkdir(sharedFolder, { recursive: true });
  const names = await readdir(sharedFolder);
  const abandoned = names.filter((name) => {
    const [, processId] = /^(\d+)-\d+$/.exec(name) ?? [];
    return processId !== undefined && !isProcessAlive(Number(processId));
  });
  const remove = (name: string) => rm(join(sharedFolder, name), { recursive: true, force: true });
  // What can't be removed is in nobody's way.
  await Promise.all(abandoned.map((name) => remove(name).catch(() => {})));
  const folder = join(sharedFolder, `${process.pid}-${windowId}`);
  await mkdir(folder, { recursive: true });
  return folder;
}
