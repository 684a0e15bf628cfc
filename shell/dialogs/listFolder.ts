import type { Stats } from 'node:fs';
import { readdir, stat } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { getFolder } from '../system/folders';

export interface FolderEntry {
  name: string;
  path: string;
  isFolder: boolean;
  size: number;
  /** Null if its disk doesn't answer. */
  modified: Date | null;
}

/** Null if it is missing, and for broken links. */
export const getStats = (path: string): Promise<Stats | null> => stat(path).catch(() => null);

export const isFolder = async (path: string): Promise<boolean> =>
  (await getStats(path))?.isDirectory() ?? false;

/** In milliseconds. */
const patience = 2000;
const asked = new Map<string, Promise<Stats | null>>();

/**
 * As `getStats`, but undefined if there is no answer in time: a silent disk must not keep the others from being shown. It
 * is asked once at a time, since each question takes one of the few threads for files.
 */
function getStatsSoon(path: string): Promise<Stats | null | undefined> {
  const answer = asked.get(path) ?? getStats(path).finally(() => asked.delete(path));
  asked.set(path, answer);
  return Promise.race([answer, delay(patience, undefined, { ref: false })]);
}

/** Whether a chooser can start in the folder. */
export const isWithinReach = async (path: string): Promise<boolean> =>
  (await getStatsSoon(path))?.isDirectory() ?? false;

/** Folders first, then files, in natural order. Broken links are left out. */
export async function listFolder(folder: string): Promise<FolderEntry[]> {
  const found = (await readdir(folder, { withFileTypes: true })).map(async (entry) => {
    const { name } = entry;
    const path = join(folder, name);
    // Other disks are mounted in folders.
    const stats = await (entry.isFile() ? getStats(path) : getStatsSoon(path));
    if (stats === undefined && entry.isDirectory())
      return [{ name, path, isFolder: true, size: 0, modified: null }];
    return stats
      ? [{ name, path, isFolder: stats.isDirectory(), size: stats.size, modified: stats.mtime }]
      : [];
  });
  const entries = (await Promise.all(found)).flat();
  const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
  return entries.sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || collator.compare(a.name, b.name));
}

/** The user's standard folders that exist, as starting points. */
export async function listPlaces(): Promise<{ name: string; path: string }[]> {
  const names = ['home', 'desktop', 'documents', 'downloads'] as const;
  const places = [...new Set(names.map((name) => getFolder(name, '')))];
  const areWithinReach = await Promise.all(places.map(isWithinReach));
  return places
    .filter((_place, index) => areWithinReach[index])
    .map((path, index) => ({ name: index === 0 ? 'Home' : basename(path), path }));
}

const units = ['B', 'kB', 'MB', 'GB', 'TB'];

export function formatSize(bytes: number): string {
  const unit = Math.min(units.length - 1, Math.floor(Math.log10(Math.max(1, bytes)) / 3));
  const value = bytes / 1000 ** unit;
  return `${unit > 0 && value < 10 ? value.toFixed(1) : Math.round(value)} ${units[unit]}`;
}
