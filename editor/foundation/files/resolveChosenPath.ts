import { optionalRequire } from '../optionalRequire';

/** For a path that the user has chosen or typed: unlike one in a project, it may lead to any server. */
export function resolveChosenPath(folder: string, path: string): string {
  const { isAbsolute, resolve } = optionalRequire('path')!;
  return isAbsolute(path) ? resolve(path) : resolve(folder, path);
}
