import { mkdir } from 'node:fs/promises';
import { dirname } from 'node:path';

/** Creates a folder and its parents. */
export async function makeFolder(path: string): Promise<void> {
  try {
    await mkdir(path, { recursive: true });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT' || dirname(path) === path) throw error;
    // A recursive mkdir also reports this for a read-only disk: creating one folder at a time gives the real error.
    await makeFolder(dirname(path));
    await mkdir(path);
  }
}
