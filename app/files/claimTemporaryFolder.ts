import { lstat, mkdtemp, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { isProcessAlive } from '../commandLine/isProcessAlive';

/** By the start of their names. A window that is reloaded goes on with its folder. */
const claimed = new Map<string, Promise<string>>();

/** Others on this computer may put anything into a shared temporary folder: only real folders of this user count. */
const isOwnFolder = (path: string): Promise<boolean> =>
  lstat(path).then(
    (stats) => stats.isDirectory() && (!process.getuid || stats.uid === process.getuid()),
    () => false,
  );

/**
 * Gives a window its own folder, which no other user can read, and removes the leftovers of exited processes. `name`
 * says what the folder is for.
 */
export async function claimTemporaryFolder(
  temporaryFolder: string,
  name: string,
  windowId: number,
): Promise<string> {
  if (!/^[\w-]+$/.test(name)) throw new Error(`"${name}" can't be the name of a temporary folder.`);
  const beginning = join(temporaryFolder, `${name}${process.pid}-${windowId}-`);
  const known = await claimed.get(beginning);
  if (known && (await isOwnFolder(known))) return known;
  // It is new, and has a random name: nobody else could have prepared it.
  const folder = mkdtemp(beginning);
  claimed.set(beginning, folder);
  folder.catch(() => claimed.delete(beginning));
  await removeAbandoned(temporaryFolder, name);
  return folder;
}

/** Once the window has closed: its games take as much room as all their files. */
export async function removeTemporaryFolders(windowId: number): Promise<void> {
  for (const [beginning, folder] of claimed) {
    if (!beginning.endsWith(`${process.pid}-${windowId}-`)) continue;
    claimed.delete(beginning);
    await rm(await folder, { recursive: true, force: true, maxRetries: 2 });
  }
}

async function removeAbandoned(temporaryFolder: string, name: string): Promise<void> {
  const paths = (await readdir(temporaryFolder)).flatMap((entry) => {
    const [, processId] =
      (entry.startsWith(name) && /^(\d+)-\d+-\w{6}$/.exec(entry.slice(name.length))) || [];
    return processId && !isProcessAlive(Number(processId)) ? join(temporaryFolder, entry) : [];
  });
  await Promise.all(
    paths.map(async (path) => {
      // Leftovers that can't be removed are harmless.
      if (await isOwnFolder(path)) await rm(path, { recursive: true, force: true }).catch(() => {});
    }),
  );
}
