import { type FileHandle, open } from 'node:fs/promises';
import { dirname } from 'node:path';
import { remove, rename } from './moveAndRemove';
import { makePartialPath, removeAbandonedFiles } from './partialFiles';

/** An import writes many files into one folder. */
const cleanedFolders = new Set<string>();

/**
 * Atomic write: writes a temporary file next to the target, then renames it. On failure the temporary file is removed,
 * and an existing file is kept.
 */
export async function replaceFile(path: string, write: (file: FileHandle) => Promise<void>): Promise<void> {
  const folder = dirname(path);
  if (!cleanedFolders.has(folder)) {
    cleanedFolders.add(folder);
    await removeAbandonedFiles(folder);
  }
  const partialPath = makePartialPath(path);
  const file = await open(partialPath, 'wx');
  try {
    await write(file);
    await file.sync();
    await file.close();
    await rename(partialPath, path);
  } catch (error) {
    await file.close().catch(() => {});
    await remove(partialPath).catch(() => {});
    throw error;
  }
}
