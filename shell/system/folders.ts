import { readFileSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FolderName } from '../api';

type Environment = Record<string, string | undefined>;

/** Where each system keeps the files of applications, unless the environment says otherwise. */
function getApplicationData(platform: string, environment: Environment, home: string): string {
  if (platform === 'win32') return environment['APPDATA'] ?? join(home, 'AppData', 'Roaming');
  if (platform === 'darwin') return join(home, 'Library', 'Application Support');
  return environment['XDG_CONFIG_HOME'] ?? join(home, '.config');
}

/** On Linux users have localized names for these folders, which the desktop records. */
function getFolderOfDesktop(environment: Environment, home: string, name: string): string | null {
  try {
    const path = join(environment['XDG_CONFIG_HOME'] ?? join(home, '.config'), 'user-dirs.dirs');
    const line = new RegExp(`^XDG_${name}_DIR="(.+)"`, 'm').exec(readFileSync(path, 'utf8'));
    return line?.[1]?.replace('$HOME', home) ?? null;
  } catch {
    return null;
  }
}

export function getFolder(
  folder: FolderName,
  applicationName: string,
  platform: string = process.platform,
  environment: Environment = process.env,
  home = homedir(),
): string {
  if (folder === 'home') return home;
  if (folder === 'temp') return tmpdir();
  if (folder === 'userData')
    return (
      environment['KELVARO_USER_DATA'] ??
      join(getApplicationData(platform, environment, home), applicationName)
    );
  const names = { documents: 'Documents', downloads: 'Downloads', desktop: 'Desktop' };
  const keys = { documents: 'DOCUMENTS', downloads: 'DOWNLOAD', desktop: 'DESKTOP' };
  const ofDesktop = platform === 'linux' ? getFolderOfDesktop(environment, home, keys[folder]) : null;
  return ofDesktop ?? join(home, names[folder]);
}
