import { mkdir, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { isProcessAlive } from '../commandLine/isProcessAlive';

/**
 * Gives a window its own folder inside one that all the user's windows and processes share, and removes the leftovers
 * of exited processes.
 */
export async function claimTemporaryFolder(sharedFolder: string, windowId: number): Promise<string> {
  await mkdir(sharedFolder, { recursive: true });
  const names = await readdir(sharedFolder);
  const abandoned = names.filter((name) => {
    const [, processId] = /^(\d+)-\d+$/.exec(name) ?? [];
    return processId !== undefined && !isProcessAlive(Number(processId));
  });
  const remove = (name: string) => rm(join(sharedFolder, name), { recursive: true, force: true });
  // Leftovers that can't be removed are harmless.
  await Promise.all(abandoned.map((name) => remove(name).catch(() => {})));
  const folder = join(sharedFolder, `${process.pid}-${windowId}`);
  await mkdir(folder, { recursive: true });
  return folder;
}
