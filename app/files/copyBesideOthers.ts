import { constants, existsSync } from 'node:fs';
import { copyFile, readFile, stat } from 'node:fs/promises';
import { dirname, join, parse } from 'node:path';
import { makeFolder } from './makeFolder';
import { isRegularFile } from './realPaths';

export interface FileCopy {
  source: string;
  destination: string;
}

/** A process may only have so many files open. */
const mostAtOnce = 32;

/**
 * Copies files, and gives where they went: a different file that is there already stays, and the copy gets a name of
 * its own beside it. A source that is missing, or no regular file, is left out.
 */
export async function copyBesideOthers(copies: FileCopy[]): Promise<string[]> {
  const taken = new Set(copies.map(({ destination }) => destination.toLowerCase()));
  const chooseFreePath = (path: string): string => {
    const { dir, name, ext } = parse(path);
    for (let number = 2; ; number++) {
      const candidate = join(dir, `${name}${number}${ext}`);
      if (taken.has(candidate.toLowerCase()) || existsSync(candidate)) continue;
      taken.add(candidate.toLowerCase());
      return candidate;
    }
  };
  const copy = async ({ source, destination }: FileCopy): Promise<string> => {
    if (!(await isRegularFile(source))) return destination;
    if (existsSync(destination)) {
      if (await haveSameContent(source, destination)) return destination;
      const freePath = chooseFreePath(destination);
      await copyFile(source, freePath, constants.COPYFILE_FICLONE);
      return freePath;
    }
    await makeFolder(dirname(destination));
    await copyFile(source, destination, constants.COPYFILE_FICLONE);
    return destination;
  };

  const paths: string[] = [];
  for (let index = 0; index < copies.length; index += mostAtOnce)
    paths.push(...(await Promise.all(copies.slice(index, index + mostAtOnce).map(copy))));
  return paths;
}

async function haveSameContent(one: string, other: string): Promise<boolean> {
  const [{ size }, { size: otherSize }] = await Promise.all([stat(one), stat(other)]);
  if (size !== otherSize) return false;
  const [content, otherContent] = await Promise.all([readFile(one), readFile(other)]);
  return content.equals(otherContent);
}
