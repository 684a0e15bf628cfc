import { win32 } from 'node:path';

/** The `\\server\share\` that Windows would connect to for a path, or null if it is on this computer. */
export function getShare(platform: string, path: string): string | null {
  if (platform !== 'win32') return null;
  const { root } = win32.parse(win32.resolve(path));
  return root.startsWith('\\\\') ? root.toLowerCase() : null;
}
