import { randomUUID } from 'node:crypto';
import { type FileHandle, open, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** The name prefix of files that aren't complete yet. */
export const partialFilePrefix = '.kelvaro-partial-';

/**
 * Atomic write: writes a temporary file next to the target, then renames it. On failure the temporary file is removed,
 * and an existing file is kept.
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
