import { realpath, stat } from 'node:fs/promises';
import { basename, dirname, isAbsolute, join, relative, resolve, sep } from 'node:path';
import { askAboutAll } from './askAboutAll';

/** The path with all links resolved. What doesn't exist yet gets the place where it would be created. */
const getRealPath = (path: string): Promise<string> =>
  realpath(path).catch(async () =>
    dirname(path) === path ? path : join(await getRealPath(dirname(path)), basename(path)),
  );

/** False for what is missing, and for folders, devices and pipes. */
export const isRegularFile = (path: string): Promise<boolean> =>
  stat(path).then(
    (stats) => stats.isFile(),
    () => false,
  );

function isInside(folder: string, path: string): boolean {
  const way = relative(folder, path);
  return way !== '' && way.split(sep)[0] !== '..' && !isAbsolute(way);
}

export const isReallyInside = async (folder: string, path: string): Promise<boolean> =>
  isInside(await getRealPath(folder), await getRealPath(path));

/** For each path: its real path when it is a regular file outside of the folder, else null. */
export async function findFilesOutside(folder: string | null, paths: string[]): Promise<(string | null)[]> {
  const realFolder = folder && (await getRealPath(folder));
  return askAboutAll(paths, async (path) => {
    const realPath = await getRealPath(path);
    const isOutside = !realFolder || !isInside(realFolder, realPath);
    return isOutside && (await isRegularFile(realPath)) ? realPath : null;
  });
}

/** Where the editor puts the parts of a project that is saved as several files. */
const splitFolderNames = ['layouts', 'externalLayouts', 'externalEvents', 'eventsFunctionsExtensions'];

/** Whether opening or saving a project may touch a file. Projects from elsewhere can name any, and bring links. */
export async function isFileOfProject(mainFile: string, path: string): Promise<boolean> {
  if (resolve(path) === resolve(mainFile)) return true;
  const [folder, realPath] = await Promise.all([getRealPath(dirname(mainFile)), getRealPath(path)]);
  // The place of a link counts as well as its target: the link is what a save replaces.
  const place = join(await getRealPath(dirname(path)), basename(path));
  return [realPath, place].every(
    (file) => file.endsWith('.json') && splitFolderNames.some((name) => isInside(join(folder, name), file)),
  );
}
