import { randomUUID } from 'node:crypto';
import { type FileHandle, open, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** What the names of files that aren't complete yet begin with. */
export const partialFilePrefix = '.kelvaro-partial-';

/**
 * Writes a file beside its place, and puts it there once it is complete. When that fails, nothing is left of it,
 * and a file that was there before still is.
 */
export async function replaceFile(path: string, write: (file: FileHandle) => Promise<void>): Promise<void> {
  const partialPath = join(dirname(path), partialFilePrefix + randomUUID());
  const file = await open(partialPath, 'wx');
  try {
    await write(file);
    await file.sync();
    await file.close();
    await rename(partialPath, path);
  } catch (error) {
    await file.close().catch(() => {});
    await rm(partialPath, { force: true }).catch(() => {});
    throw error;
  }
}
