import { sanitizeFileName } from '@foundation/files/fileNames';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { optionalRequire } from '@foundation/optionalRequire';
import { isPathInsideFolder } from '../isPathInsideFolder';

/** A path in the folder that is free on disk and among those that were given out, which it joins. */
export function getUniqueFilePathInFolder(
  folder: string,
  takenPaths: Set<string>,
  relativePath: string,
): string {
  const path = optionalRequire('path')!;
  const fs = optionalRequire('fs')!;
  const isInside = isPathInsideFolder(folder, path.join(folder, relativePath));
  const { dir, name, ext } = path.parse(isInside ? relativePath : sanitizeFileName(relativePath));
  const getPath = (candidate: string): string => path.join(folder, dir, candidate + ext);
  // Names that only differ in case are the same file on many computers.
  const isTaken = (candidate: string): boolean =>
    takenPaths.has(getPath(candidate).toLowerCase()) || fs.exists(getPath(candidate));
  const chosen = getPath(generateUniqueName(name, isTaken));
  takenPaths.add(chosen.toLowerCase());
  return chosen;
}
