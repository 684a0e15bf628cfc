import { generateUniqueName } from '../generateUniqueName';
import { optionalRequire } from '../optionalRequire';
import { sanitizeFileName } from './fileNames';
import { isPathInsideFolder } from './isPathInsideFolder';

/** Returns a path in the folder that isn't taken yet, and adds it to the taken paths, which are in lower case. */
export function getUniqueFilePathInFolder(
  folder: string,
  takenPaths: Set<string>,
  relativePath: string,
): string {
  const path = optionalRequire('path')!;
  const isInside = isPathInsideFolder(folder, path.join(folder, relativePath));
  const { dir, name, ext } = path.parse(isInside ? relativePath : sanitizeFileName(relativePath));
  const getPath = (candidate: string): string => path.join(folder, dir, candidate + ext);
  // Names that only differ in case are the same file on many computers.
  const isTaken = (candidate: string): boolean => takenPaths.has(getPath(candidate).toLowerCase());
  const chosen = getPath(generateUniqueName(name, isTaken));
  takenPaths.add(chosen.toLowerCase());
  return chosen;
}
