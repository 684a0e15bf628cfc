import { optionalRequire } from '../optionalRequire';

/** Whether the path lies below the folder. The folder itself doesn't. */
export function isPathInsideFolder(folder: string, path: string): boolean {
  const { relative, isAbsolute } = optionalRequire('path')!;
  const way = relative(folder, path);
  return way !== '' && way !== '..' && !way.startsWith('../') && !isAbsolute(way);
}
