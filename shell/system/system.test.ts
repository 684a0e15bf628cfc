/** Checks the commands for each platform, since the platforms themselves aren't available. */
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { getFolder } from './folders';
import { connectSystem, getOpenCommand, getShowCommand } from './openOutside';
import { buildDesktopEntry, buildRegistryCommands } from './protocolClient';

// On Linux the folder of the file is expected, since the command gets its dirname. On Windows the
// quotes enclose only the path, behind the comma.
test.each([
  ['linux', ['xdg-open', 'https://example.test/?a=1&b=2'], ['xdg-open', '/my games']],
  ['darwin', ['open', 'https://example.test/?a=1&b=2'], ['open', '-R', '/my games/a.png']],
  [
    'win32',
    ['rundll32.exe', 'url.dll,FileProtocolHandler', 'https://example.test/?a=1&b=2'],
    ['explorer.exe', '/select,"\\my games\\a.png"'],
  ],
])('URLs and files open on %s', (platform, open, show) => {
  expect(getOpenCommand(platform, 'https://example.test/?a=1&b=2')).toEqual(open);
  expect(getShowCommand(platform, '/my games/a.png')).toEqual(show);
});

test('a string that is no URL never becomes an option of the opener', async () => {
  const begun: unknown[] = [];
  const system = connectSystem('linux', async (command) => void begun.push(command));
  await expect(system.openExternal('--help')).rejects.toThrow('is not an address');
  // The address is checked before begin is called, so no command is recorded.
  expect(begun).toEqual([]);
});

test('Windows gets paths of network folders as it writes them', async () => {
  const begun: (readonly string[])[] = [];
  const system = connectSystem('win32', async (command) => void begun.push(command));
  await system.openPath('//server/games/out');
  // The target is the last argument. The win32 functions of node:path give backslashes on every
  // system, so this holds wherever the test runs.
  expect(begun[0]!.at(-1)).toBe('\\\\server\\games\\out');
});

test('the app becomes the handler of its links', () => {
  // The arguments contain a space, quotes, a dollar sign and a percent sign, which a desktop entry
  // must quote, escape or double.
  const registration = {
    scheme: 'kelvaro',
    applicationName: 'Kelvaro',
    launchCommand: ['/opt/my "own" $HOME/node', '/opt/100%/varnoth'],
  };
  expect(buildDesktopEntry(registration)).toContain(
    'Exec="/opt/my \\"own\\" \\$HOME/node" "/opt/100%%/varnoth" %u\n',
  );
  // On an array, toContain looks for a whole element, so this is the complete command line of the
  // last command.
  expect(buildRegistryCommands(registration).at(-1)).toContain(
    '"/opt/my "own" $HOME/node" "/opt/100%/varnoth" "%1"',
  );
});

// The steps share one home folder and depend on their order: the defaults are checked before the
// files that change them exist.
test('folders are where each system has them', () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-home-'));
  // The empty environment keeps variables of this machine, such as XDG_CONFIG_HOME, out of the
  // results.
  const get = (folder: 'userData' | 'documents', platform: string, environment = {}) =>
    getFolder(folder, 'Kelvaro', platform, environment, home);
  expect(get('userData', 'linux')).toBe(join(home, '.config', 'Kelvaro'));
  expect(get('userData', 'darwin')).toBe(join(home, 'Library', 'Application Support', 'Kelvaro'));
  expect(get('userData', 'win32', { APPDATA: '/roaming' })).toBe(join('/roaming', 'Kelvaro'));
  expect(get('userData', 'linux', { KELVARO_USER_DATA: '/elsewhere' })).toBe('/elsewhere');
  expect(get('documents', 'linux')).toBe(join(home, 'Documents'));

  mkdirSync(join(home, '.config'));
  writeFileSync(join(home, '.config', 'user-dirs.dirs'), 'XDG_DOCUMENTS_DIR="$HOME/Dokumente"\n');
  // The same call gave Documents before the file existed. Now $HOME in its line is replaced with
  // the home folder.
  expect(get('documents', 'linux')).toBe(join(home, 'Dokumente'));
  expect(get('documents', 'darwin')).toBe(join(home, 'Documents'));

  // Has the layout of what reg prints. The space in the path must survive, while the carriage
  // return at the end of the line must not become part of it.
  const query = (_key: string, name: string) =>
    `\r\nHKEY_CURRENT_USER\\Software\r\n    ${name}    REG_EXPAND_SZ    %USERPROFILE%/One Drive/Documents\r\n\r\n`;
  const getOnWindows = () => getFolder('documents', 'Kelvaro', 'win32', { USERPROFILE: home }, home, query);
  // The folder from the registry doesn't exist yet, so the usual one is returned.
  expect(getOnWindows()).toBe(join(home, 'Documents'));
  mkdirSync(join(home, 'One Drive', 'Documents'), { recursive: true });
  // No join here: only the variable is replaced, and the rest of the registry's text stays as it
  // is.
  expect(getOnWindows()).toBe(`${home}/One Drive/Documents`);
});
