/**
 * The names under which files and folders are written until they are complete. A name says which process writes: what
 * a killed one has left is told from what another running instance is writing.
 */
import { createHash, randomUUID } from 'node:crypto';
import { lstat, readdir, rm } from 'node:fs/promises';
import { hostname } from 'node:os';
import { dirname, join } from 'node:path';
import { isProcessAlive } from '../commandLine/isProcessAlive';

export const partialFilePrefix = '.kelvaro-partial-';

/** Computers that share a folder number their processes alike. */
const computer = createHash('sha256').update(hostname()).digest('hex').slice(0, 8);

/** For the end of a name. */
export const writer = `${computer}-${process.pid}`;

/** Whether the process that gave a file or folder its name has exited on this computer. */
export async function isAbandoned(path: string, mark: string): Promise<boolean> {
  // Earlier versions left no mark.
  if (mark === '') return Date.now() - (await lstat(path)).mtimeMs > dayInMilliseconds;
  const [, writersComputer, processId] = /^([\da-f]{8})-(\d+)$/.exec(mark) ?? [];
  return writersComputer === computer && !isProcessAlive(Number(processId));
}
const dayInMilliseconds = 24 * 60 * 60_000;

export const makePartialPath = (path: string): string =>
  join(dirname(path), `${partialFilePrefix}${writer}-${randomUUID()}`);

const partialFileName = /^\.kelvaro-partial-(?:([\da-f]{8}-\d+)-)?[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}$/;

/** Removes what killed processes have left in a folder. Never rejects: such leftovers are harmless. */
export async function removeAbandonedFiles(folder: string, { recursive = false } = {}): Promise<void> {
  // Links aren't followed: a project can bring one to "/" along.
  if (recursive && !(await lstat(folder).catch(() => null))?.isDirectory()) return;
  const entries = await readdir(folder, { withFileTypes: true, recursive }).catch(() => []);
  const partialFiles = entries.filter((entry) => entry.isFile() && partialFileName.test(entry.name));
  await Promise.allSettled(
    partialFiles.map(async ({ parentPath, name }) => {
      const path = join(parentPath, name);
      if (await isAbandoned(path, partialFileName.exec(name)?.[1] ?? '')) await rm(path);
    }),
  );
}
