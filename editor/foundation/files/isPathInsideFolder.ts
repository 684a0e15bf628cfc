import { optionalRequire } from '../optionalRequire';

/** Whether the path is inside the folder. False for the folder itself. */
export function isPathInsideFolder(folder: string, path: string): boolean {
  const { relative, isAbsolute } = optionalRequire('path')!;
  const way = relative(folder, path);
  return way !== '' && way !== '..' && !way.startsWith('../') && !isAbsolute(way);
}
