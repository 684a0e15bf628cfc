/** Pages separate folders with "/" on every system: a file must not have two names. */
export const toPagePath = (path: string, platform: string): string =>
  platform === 'win32' ? path.replaceAll('\\', '/') : path;
