import { createHash } from 'node:crypto';
import { constants } from 'node:fs';
import { chmod, copyFile, cp, mkdir, readdir, rename, stat, writeFile } from 'node:fs/promises';
import { dirname, resolve, sep } from 'node:path';
import type { FileOperation, FileOperationFailure } from '../channels';
import { remove } from '../files/moveAndRemove';
import { makePartialPath } from '../files/partialFiles';
import { isRegularFile } from '../files/realPaths';

/** Optimistic: only creates the folder after a failure, since it nearly always exists. */
async function withFolder(path: string, write: () => Promise<void>): Promise<void> {
  try {
    await write();
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    await mkdir(dirname(path), { recursive: true });
    await write();
  }
}

export async function copy(source: string, destination: string): Promise<void> {
  if (source === destination) return;
  if ((await stat(source)).isDirectory()) await cp(source, destination, { recursive: true });
  else await copyRegularFile(source, destination);
}

/** Projects name the sources. A folder would hand a game all that it holds, and a device or a pipe never ends. */
async function copyRegularFile(source: string, destination: string): Promise<void> {
  if (!(await isRegularFile(source)))
    throw Object.assign(new Error(`There is no file ${source}.`), { code: 'ENOENT' });
  if (source === destination) return;
  // Copy-on-write, where the file system supports it.
  const write = () => copyFile(source, destination, constants.COPYFILE_FICLONE);
  await write().catch(async (error: NodeJS.ErrnoException) => {
    if (!['EACCES', 'EPERM'].includes(error.code ?? '')) throw error;
    // An earlier copy of a read-only file is read-only, too.
    await chmod(destination, 0o644).catch(() => {
      throw error;
    });
    await write();
  });
}

/** Files that are written right after their folder is cleared, and their parent folders. */
interface RewrittenFiles {
  files: Set<string>;
  folders: Set<string>;
}

/** Empties a folder, except for files that are written again. Returns the files that it left. */
async function clearFolder(path: string, rewritten: RewrittenFiles): Promise<string[]> {
  await mkdir(path, { recursive: true });
  const entries = await readdir(path, { withFileTypes: true });
  const left = await Promise.all(
    entries.map(async (entry) => {
      const place = resolve(path, entry.name);
      if (entry.isFile() && rewritten.files.has(place)) return [place];
      if (entry.isDirectory() && rewritten.folders.has(place)) return clearFolder(place, rewritten);
      await remove(place);
      return [];
    }),
  );
  return left.flat();
}

/** Atomic: a concurrent reader gets all of the old file or all of the new one. */
async function replaceAtOnce(path: string, write: (path: string) => Promise<void>): Promise<void> {
  const partialPath = makePartialPath(path);
  try {
    await write(partialPath);
    await rename(partialPath, path);
  } catch {
    // Some systems don't replace a file that is being read.
    await Promise.all([partialPath, path].map((file) => remove(file)));
    await write(path);
  }
}

/** What was put into files, by their paths. Each preview of a window writes nearly the same game again. */
export type KnownFiles = Map<string, string>;

const getFileVersion = (path: string): Promise<string> =>
  stat(path).then(
    ({ ino, size, mtimeMs, ctimeMs }) => [ino, size, mtimeMs, ctimeMs].join(),
    () => 'missing',
  );

/** `outdated` are files that count as gone already. */
async function carryOut(
  operation: FileOperation,
  getLater: () => FileOperation[],
  outdated: Set<string>,
  known: KnownFiles,
): Promise<void> {
  /** `content` tells what `write` writes. */
  const put = async (file: string, content: string, write: (path: string) => Promise<void>) => {
    const path = resolve(file);
    const describe = async () => `${content} ${await getFileVersion(path)}`;
    const isThere = outdated.delete(path);
    if (known.has(path) && known.get(path) === (await describe())) return;
    // If the write fails, nobody knows any more what is there.
    known.delete(path);
    await (isThere ? replaceAtOnce(path, write) : withFolder(path, () => write(path)));
    known.set(path, await describe());
  };
  switch (operation.type) {
    case 'write': {
      const { path, content } = operation;
      return put(path, createHash('sha1').update(content).digest('hex'), (path) => writeFile(path, content));
    }
    case 'keep': {
      const path = resolve(operation.path);
      outdated.delete(path);
      if (known.get(path)?.endsWith(` ${await getFileVersion(path)}`)) return;
      throw Object.assign(new Error(`${path} is not as it was written.`), { code: 'ENOENT' });
    }
    case 'copy': {
      const { source, destination } = operation;
      const content = `${source} ${await getFileVersion(source)}`;
      return put(destination, content, (path) => copyRegularFile(source, path));
    }
    case 'makeFolder':
      await mkdir(operation.path, { recursive: true });
      return;
    case 'clearFolder':
      for (const file of await clearFolder(operation.path, getRewrittenFiles(operation, getLater())))
        outdated.add(file);
      return;
    case 'remove':
      return remove(operation.path);
  }
}

/** More concurrency gains nothing, and a disk that doesn't answer must leave threads for files on others. */
const mostAtOnce = 16;

/** The paths that an operation reads and changes, as strings where a prefix means an ancestor. */
interface Places {
  source: string | null;
  target: string;
}
const toPlace = (path: string): string => resolve(path) + sep;
const getPlaces = (operation: FileOperation): Places =>
  operation.type === 'copy'
    ? { source: toPlace(operation.source), target: toPlace(operation.destination) }
    : { source: null, target: toPlace(operation.path) };

const touch = (one: string | null, other: string | null): boolean =>
  one !== null && other !== null && (one.startsWith(other) || other.startsWith(one));

/** Whether two operations commute. */
const areIndependent = (one: Places, other: Places): boolean =>
  !touch(one.target, other.target) && !touch(one.source, other.target) && !touch(one.target, other.source);

/** Splits a batch, in order, into groups of operations that don't conflict. */
export function groupIndependent(operations: FileOperation[]): FileOperation[][] {
  const groups: FileOperation[][] = [];
  let places: Places[] = [];
  for (const operation of operations) {
    const own = getPlaces(operation);
    const group = groups.at(-1);
    if (group && group.length < mostAtOnce && places.every((other) => areIndependent(own, other))) {
      group.push(operation);
      places.push(own);
    } else {
      groups.push([operation]);
      places = [own];
    }
  }
  return groups;
}

/** A running game may still be reading them. */
function getRewrittenFiles(cleared: FileOperation, later: FileOperation[]): RewrittenFiles {
  const root = getPlaces(cleared).target;
  const files = new Set<string>();
  const folders = new Set<string>();
  for (const operation of later) {
    const { source, target } = getPlaces(operation);
    // From here on it matters what is gone.
    if (operation.type === 'clearFolder' || operation.type === 'remove' || touch(source, root)) break;
    if (operation.type === 'makeFolder' || !target.startsWith(root)) continue;
    const file = target.slice(0, -sep.length);
    files.add(file);
    for (
      let folder = dirname(file);
      folder.startsWith(root) && !folders.has(folder);
      folder = dirname(folder)
    )
      folders.add(folder);
  }
  return { files, folders };
}

/** Runs a batch. Failures are reported, and don't stop the rest. */
export async function applyOperations(
  operations: FileOperation[],
  known: KnownFiles,
): Promise<FileOperationFailure[]> {
  const failures: FileOperationFailure[] = [];
  const outdated = new Set<string>();
  let index = 0;
  for (const group of groupIndependent(operations)) {
    const start = index;
    const outcomes = await Promise.allSettled(
      group.map((operation, place) =>
        carryOut(operation, () => operations.slice(start + place + 1), outdated, known),
      ),
    );
    for (const outcome of outcomes) {
      if (outcome.status === 'rejected') failures.push({ index, error: outcome.reason });
      index++;
    }
  }
  return failures;
}
