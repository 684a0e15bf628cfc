import { lstat, readFile } from 'node:fs/promises';
import { dirname, join, relative, resolve, sep } from 'node:path';
import type { ExportClaim, ExportObstacles } from '../channels';
import { makeFolder } from './makeFolder';
import { replaceFile } from './replaceFile';

/**
 * Lists, in each folder of an export, the files that exports have written there. It is kept with them, so that a build
 * server can replace what another computer has exported.
 */
const listName = '.kelvaro-export.json';

async function readList(file: string): Promise<string[]> {
  try {
    const names: unknown = JSON.parse(await readFile(file, 'utf8'));
    return Array.isArray(names) ? names : [];
  } catch {
    // No export was here, or the list is damaged: the user is asked about the files.
    return [];
  }
}

/**
 * Records the files that an export is about to write, unless something is in their way: links, which can lead anywhere
 * (as devices and pipes do), or files that no export has written.
 */
export async function claimForExport({
  folder,
  files,
  trustedFolder,
  mayReplaceOthers,
}: ExportClaim): Promise<ExportObstacles> {
  const listFile = resolve(folder, listName);
  const toName = (file: string) => relative(folder, file).split(sep).join('/');
  const wanted = new Set(files.map((file) => resolve(file)));

  const places = new Set<string>();
  for (const file of [...wanted, listFile])
    for (
      let place = file;
      place !== resolve(trustedFolder) && place !== dirname(place) && !places.has(place);
      place = dirname(place)
    )
      places.add(place);

  const found = await Promise.all(
    [...places].map(async (path) => ({ path, stats: await lstat(path).catch(() => null) })),
  );
  const links = found.flatMap(({ path, stats }) =>
    stats && !stats.isFile() && !stats.isDirectory() ? path : [],
  );
  if (links.length > 0) return { links, others: [] };
  const written = new Set(await readList(listFile));
  const others = found.flatMap(({ path, stats }) =>
    stats?.isFile() && wanted.has(path) && !written.has(toName(path)) ? path : [],
  );
  if (others.length > 0 && !mayReplaceOthers) return { links, others };

  // Before the files: an export that is cut short may be repeated.
  const names = [...new Set([...written, ...[...wanted].map(toName)])].sort();
  await makeFolder(folder);
  await replaceFile(join(folder, listName), (file) => file.writeFile(`${JSON.stringify(names, null, 1)}\n`));
  return { links: [], others: [] };
}
