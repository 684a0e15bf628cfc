import { optionalRequire } from '@foundation/optionalRequire';
import { isWindows } from '@foundation/window/platform';

/** The main process closes the window that was opened for the command. */
export const reportCommandEnd = (exitCode: number): void =>
  optionalRequire('channels')?.send('app-exit', exitCode);

/** Normalizes the path of a project file. */
export function normalizeProjectFilePath(path: string): string | null {
  const paths = optionalRequire('path');
  if (!path || !paths) return null;
  const wholePath = paths.resolve(path);
  return isWindows() ? wholePath.toLowerCase() : wholePath;
}
