import { readdirSync, statSync } from 'node:fs';
import { basename, join } from 'node:path';
import { getFolder } from '../system/folders';

export interface FolderEntry {
  name: string;
  path: string;
  isFolder: boolean;
  size: number;
  modified: Date;
}

export const isFolder = (path: string): boolean =>
  statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false;

/** Folders first, then files, in natural order. Broken links are left out. */
export function listFolder(folder: string): FolderEntry[] {
  const entries = readdirSync(folder).flatMap((name) => {
    const path = join(folder, name);
    const stats = statSync(path, { throwIfNoEntry: false });
    return stats
      ? [{ name, path, isFolder: stats.isDirectory(), size: stats.size, modified: stats.mtime }]
      : [];
  });
  const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
  return entries.sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || collator.compare(a.name, b.name));
}

/** The user's standard folders that exist, as starting points. */
export function listPlaces(): { name: string; path: string }[] {
  const places = (['home', 'desktop', 'documents', 'downloads'] as const).map((name) => getFolder(name, ''));
  return [...new Set(places)]
    .filter(isFolder)
    .map((path, index) => ({ name: index === 0 ? 'Home' : basename(path), path }));
}

const units = ['B', 'kB', 'MB', 'GB', 'TB'];

export function formatSize(bytes: number): string {
  const unit = Math.min(units.length - 1, Math.floor(Math.log10(Math.max(1, bytes)) / 3));
  const value = bytes / 1000 ** unit;
  return `${unit > 0 && value < 10 ? value.toFixed(1) : Math.round(value)} ${units[unit]}`;
}
