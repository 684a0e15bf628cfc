import { mkdir } from 'node:fs/promises';
import { dirname } from 'node:path';

/** Makes a folder, and those that it lies in. */
export async function makeFolder(path: string): Promise<void> {
  try {
    await mkdir(path, { recursive: true });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT' || dirname(path) === path) throw error;
    // Node.js says so of a disk that can't be written to, too: one folder at a time, the reason is the real one.
    await makeFolder(dirname(path));
    await mkdir(path);
  }
}
