import { execSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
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

/** The names of the folders in the registry of Windows, which knows where OneDrive or the user has moved them. */
const registryKey = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders';
const registryNames = {
  documents: 'Personal',
  downloads: '{374DE290-123F-4565-9164-39C4925E467B}',
  desktop: 'Desktop',
};

/** Without `chcp`, it would print the names of many people in an encoding that Node.js doesn't read. */
const readRegistry = (key: string, name: string): string =>
  execSync(`chcp 65001 >nul & reg query "${key}" /v "${name}"`, {
    encoding: 'utf8',
    windowsHide: true,
    stdio: ['ignore', 'pipe', 'ignore'],
  });

/** Null if it is where it usually is, or can't be found. */
function getMovedFolder(environment: Environment, name: string, query: typeof readRegistry): string | null {
  try {
    const [, value = ''] = /REG_(?:EXPAND_)?SZ +(.+?)\s*$/m.exec(query(registryKey, name)) ?? [];
    const path = value.replace(/%([^%]+)%/g, (text, variable: string) => environment[variable] ?? text);
    return path && existsSync(path) ? path : null;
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
  query = readRegistry,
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
  const known =
    platform === 'linux'
      ? getFolderOfDesktop(environment, home, keys[folder])
      : platform === 'win32'
        ? getMovedFolder(environment, registryNames[folder], query)
        : null;
  return known ?? join(home, names[folder]);
}
