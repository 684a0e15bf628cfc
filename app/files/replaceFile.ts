import { type FileHandle, open, stat } from 'node:fs/promises';
import { dirname } from 'node:path';
import { remove, rename } from './moveAndRemove';
import { makePartialPath, removeAbandonedFiles } from './partialFiles';

/** An import writes many files into one folder. */
const cleanedFolders = new Set<string>();

/** Who may read a file, or run it, is the same once another one takes its place. */
export async function takePermissions(file: FileHandle, path: string): Promise<void> {
  const former = await stat(path).catch(() => null);
  // Some disks know no permissions.
  if (former) await file.chmod(former.mode & 0o777).catch(() => {});
}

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
    await takePermissions(file, path);
    await file.sync();
    await file.close();
    await rename(partialPath, path);
  } catch (error) {
    await file.close().catch(() => {});
    await remove(partialPath).catch(() => {});
    throw error;
  }
}
