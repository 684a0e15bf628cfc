import { constants } from 'node:fs';
import { copyFile, readFile, stat } from 'node:fs/promises';
import { dirname, join, normalize, parse } from 'node:path';
import { exists } from './exists';
import { makeFolder } from './makeFolder';

interface Paths {
  source: string;
  destination: string;
}

export interface FileCopy extends Paths {
  /** Files that it finds by their paths from its folder. They go along, and keep these paths. */
  companions: string[];
}

/** A disk that doesn't answer must leave some of this process's threads for files on others. */
const mostAtOnce = 16;

/**
 * Copies files, and gives where each went, or why it couldn't be copied. A different file that is there already stays:
 * the copy gets a name of its own beside it, or a folder if it has companions. A source that is missing, or no regular
 * file, is left out.
 */
export async function copyBesideOthers(copies: FileCopy[]): Promise<(string | Error)[]> {
  const taken = new Set(copies.map(({ destination }) => normalize(destination).toLowerCase()));
  const copy = async ({ source, destination, companions }: FileCopy): Promise<string> => {
    if (!(await hasFile(source))) return destination;
    const { dir, base, name, ext } = parse(destination);
    const getPath = (number: number): string => {
      if (number === 1) return destination;
      const ownName = `${name}${number}`;
      return companions.length > 0 ? join(dir, ownName, base) : join(dir, ownName + ext);
    };
    for (let number = 1; ; number++) {
      const path = getPath(number);
      if (number > 1 && taken.has(path.toLowerCase())) continue;
      taken.add(path.toLowerCase());
      const files = [
        { source, destination: path },
        ...companions.map((file) => ({
          source: join(dirname(source), file),
          destination: join(dirname(path), file),
        })),
      ];
      if (!(await Promise.all(files.map(isFree))).every(Boolean)) continue;
      for (const file of files) await copyIfMissing(file);
      return path;
    }
  };

  const results = new Map<FileCopy, string | Error>();
  const run = async (file: FileCopy) => results.set(file, await copy(file).catch((error: Error) => error));
  const single = copies.filter(({ companions }) => companions.length === 0);
  for (let index = 0; index < single.length; index += mostAtOnce)
    await Promise.all(single.slice(index, index + mostAtOnce).map(run));
  // One after the other, since they can share companions.
  for (const file of copies) if (file.companions.length > 0) await run(file);
  return copies.map((file) => results.get(file)!);
}

/** Rejects for a path in a folder that may not be entered: nobody can tell what is missing there. */
const hasFile = (path: string): Promise<boolean> =>
  stat(path).then(
    (stats) => stats.isFile(),
    (error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return false;
      throw error;
    },
  );

/** Whether the file can go there, or is there already. */
const isFree = async ({ source, destination }: Paths): Promise<boolean> =>
  !(await exists(destination)) || ((await hasFile(source)) && haveSameContent(source, destination));

async function copyIfMissing({ source, destination }: Paths): Promise<void> {
  if ((await exists(destination)) || !(await hasFile(source))) return;
  await makeFolder(dirname(destination));
  await copyFile(source, destination, constants.COPYFILE_FICLONE);
}

async function haveSameContent(one: string, other: string): Promise<boolean> {
  const [{ size }, { size: otherSize }] = await Promise.all([stat(one), stat(other)]);
  if (size !== otherSize) return false;
  const [content, otherContent] = await Promise.all([readFile(one), readFile(other)]);
  return content.equals(otherContent);
}
