import { constants } from 'node:fs';
import { copyFile, cp, mkdir, readdir, rm, stat, writeFile } from 'node:fs/promises';
import { dirname, join, resolve, sep } from 'node:path';
import type { FileOperation, FileOperationFailure } from '../channels';

/** Tries first, and makes the folder only when it wasn't there: nearly always it is. */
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
  // Where the file system can, both share their content until one of them changes.
  else await copyFile(source, destination, constants.COPYFILE_FICLONE);
}

async function clearFolder(path: string): Promise<void> {
  await mkdir(path, { recursive: true });
  const names = await readdir(path);
  await Promise.all(names.map((name) => rm(join(path, name), { recursive: true, force: true })));
}

function carryOut(operation: FileOperation): Promise<unknown> {
  switch (operation.type) {
    case 'write':
      return withFolder(operation.path, () => writeFile(operation.path, operation.content));
    case 'copy':
      return withFolder(operation.destination, () => copy(operation.source, operation.destination));
    case 'makeFolder':
      return mkdir(operation.path, { recursive: true });
    case 'clearFolder':
      return clearFolder(operation.path);
    case 'remove':
      return rm(operation.path, { recursive: true, force: true });
  }
}

/** More files at a time than this bring nothing, and a process may only have so many open. */
const mostAtOnce = 32;

/** What an operation reads and changes, as texts of which one begins with the other when it holds it. */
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

/** Whether two operations come out the same in either order. */
const areIndependent = (one: Places, other: Places): boolean =>
  !touch(one.target, other.target) && !touch(one.source, other.target) && !touch(one.target, other.source);

/** Parts a batch, in its order, into groups whose operations can't get in each other's way. */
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

/** Carries out a batch. What fails is told, and doesn't keep the rest from being done. */
export async function applyOperations(operations: FileOperation[]): Promise<FileOperationFailure[]> {
  const failures: FileOperationFailure[] = [];
  let index = 0;
  for (const group of groupIndependent(operations)) {
    const outcomes = await Promise.allSettled(group.map(carryOut));
    for (const outcome of outcomes) {
      if (outcome.status === 'rejected') failures.push({ index, error: outcome.reason });
      index++;
    }
  }
  return failures;
}
