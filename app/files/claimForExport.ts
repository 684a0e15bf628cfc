import { lstat, readFile, rm } from 'node:fs/promises';
import { basename, dirname, join, relative, resolve, sep } from 'node:path';
import type { ExportClaim, ExportObstacles } from '../channels';
import { makeFolder } from './makeFolder';
import { findFilesOutside } from './realPaths';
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

/** The files that exports have written, of those at some paths below a folder. */
export async function findExportedFiles(paths: readonly string[]): Promise<ReadonlySet<string>> {
  const lists = paths.filter((path) => basename(path) === listName);
  const files = await Promise.all(
    lists.map(async (list) => (await readList(list)).map((name) => resolve(dirname(list), name))),
  );
  return new Set([...lists, ...files.flat()]);
}

/**
 * Records the files that an export is about to write, unless something is in their way: links, which can lead anywhere
 * (as devices and pipes do), or files that no export has written. Removes what earlier exports have left beside them, such
 * as the images of a scene that was deleted since, unless the project has come to use them itself.
 */
export async function claimForExport({
  folder,
  files,
  usedFiles,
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

  // The user may have put the game into a larger folder, where other programs use what the first export has written.
  const folders = new Set([...wanted].map(dirname).filter((path) => path !== resolve(folder)));
  const leftovers = [...written]
    .map((name) => ({ name, path: resolve(folder, name) }))
    .filter(({ path }) => !wanted.has(path) && folders.has(dirname(path)));
  const usedPaths = new Set(leftovers.length > 0 ? await findFilesOutside(null, usedFiles) : []);
  for (const { name, path } of leftovers) {
    const [realPath] = await findFilesOutside(null, [path]);
    if (realPath && usedPaths.has(realPath)) continue;
    const isRemoved = await rm(path, { force: true }).then(
      () => true,
      () => false,
    );
    if (isRemoved) written.delete(name);
  }

  // Before the files: an export that is cut short may be repeated.
  const names = [...new Set([...written, ...[...wanted].map(toName)])].sort();
  await makeFolder(folder);
  await replaceFile(join(folder, listName), (file) => file.writeFile(`${JSON.stringify(names, null, 1)}\n`));
  return { links: [], others: [] };
}
