/*
 * Reads a folder into sorted rows with sizes and dates, finds the user's existing standard
 * folders, and turns byte counts into short texts. Both listings ask for the stats of their paths
 * in parallel and wait for them all; a failure to read the folder itself rejects listFolder.
 */
import { readdir } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { getFolder } from '../system/folders';
import { askOnce, getStats, getStatsSoon } from '../system/getStats';

export interface FolderEntry {
  name: string;
  path: string;
  isFolder: boolean;
  size: number;
  /** Null if its disk doesn't answer. */
  modified: Date | null;
}

const readFolder = askOnce((path) => readdir(path, { withFileTypes: true }));

/** Folders first, then files, in natural order. Broken links are left out. */
export async function listFolder(folder: string): Promise<FolderEntry[]> {
  const found = (await readFolder(folder)).map(async (entry) => {
    const { name } = entry;
    const path = join(folder, name);
    // Other disks are mounted in folders.
    const stats = await (entry.isFile() ? getStats(path) : getStatsSoon(path));
    // No answer still gives a row, shown as a folder without a date; an empty array below lets
    // flat() drop the entry.
    if (stats === undefined) return [{ name, path, isFolder: true, size: 0, modified: null }];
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
  // Names that share one path give one place; the Set keeps the first.
  const places = [...new Set(names.map((name) => getFolder(name, '')))];
  const found = await Promise.all(places.map((path) => getStatsSoon(path)));
  return places
    .filter((_path, index) => found[index]?.isDirectory())
    .map((path, index) => ({ name: index === 0 ? 'Home' : basename(path), path }));
}

const units = ['B', 'kB', 'MB', 'GB', 'TB'];

export function formatSize(bytes: number): string {
  // 1500 gives floor(3.18 / 3) = 1, so "1.5 kB"; max keeps 0 bytes from a logarithm of -Infinity,
  // and min stops at TB.
  const unit = Math.min(units.length - 1, Math.floor(Math.log10(Math.max(1, bytes)) / 3));
  const value = bytes / 1000 ** unit;
  return `${unit > 0 && value < 10 ? value.toFixed(1) : Math.round(value)} ${units[unit]}`;
}
