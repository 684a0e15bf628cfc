/** What commands that were given on the command line need of the application. */
import { optionalRequire } from '@foundation/optionalRequire';
import { isWindows } from '@foundation/window/platform';

export const requestAppExit = (exitCode: number): void =>
  optionalRequire('channels')?.send('app-exit', exitCode);

/** The same text for every way of naming a project's file. */
export function normalizeProjectFilePath(path: string): string | null {
  const paths = optionalRequire('path');
  if (!path || !paths) return null;
  const wholePath = paths.resolve(path);
  return isWindows() ? wholePath.toLowerCase() : wholePath;
}
