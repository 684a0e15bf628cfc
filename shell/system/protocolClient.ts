/*
 * Makes the system run the application's launch command when an address of its scheme is opened.
 * Two builders turn a registration into plain data, registry commands or the text of a desktop
 * entry, and touch nothing themselves. The exported async function picks one by platform, applies
 * the result and reduces every outcome to a boolean.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { type Command, run } from './run';

interface Registration {
  scheme: string;
  applicationName: string;
  launchCommand: string[];
}

/** Quotes an argument for a desktop entry's command line. */
const quote = (word: string): string => `"${word.replace(/(["`$\\])/g, '\\$1').replaceAll('%', '%%')}"`;

export const buildDesktopEntry = ({ scheme, applicationName, launchCommand }: Registration): string =>
  `[Desktop Entry]
Type=Application
Name=${applicationName}
Exec=${launchCommand.map(quote).join(' ')} %u
NoDisplay=true
MimeType=x-scheme-handler/${scheme};
`;

export function buildRegistryCommands({ scheme, applicationName, launchCommand }: Registration): Command[] {
  const key = `HKCU\\Software\\Classes\\${scheme}`;
  // Windows puts the address in place of %1, so node and app become "node" "app" "%1".
  const commandLine = [...launchCommand, '%1'].map((word) => `"${word}"`).join(' ');
  return [
    ['reg.exe', 'add', key, '/ve', '/d', `URL:${applicationName}`, '/f'],
    ['reg.exe', 'add', key, '/v', 'URL Protocol', '/d', '', '/f'],
    ['reg.exe', 'add', `${key}\\shell\\open\\command`, '/ve', '/d', commandLine, '/f'],
  ];
}

/** Makes the program the one that the system opens addresses of a scheme with. False when it can't be. */
export async function registerProtocolClient(platform: string, registration: Registration): Promise<boolean> {
  // On macOS the application bundle declares its schemes.
  if (platform === 'darwin') return false;
  try {
    if (platform === 'win32') {
      const results = [];
      // A nonzero exit code doesn't stop the later commands, but makes the result false.
      for (const command of buildRegistryCommands(registration)) results.push(await run(command));
      return results.every(({ code }) => code === 0);
    }
    const folder = join(process.env['XDG_DATA_HOME'] ?? join(homedir(), '.local', 'share'), 'applications');
    const name = `${registration.scheme}-link.desktop`;
    mkdirSync(folder, { recursive: true });
    // This comes before xdg-mime, which gets only the entry's file name.
    writeFileSync(join(folder, name), buildDesktopEntry(registration));
    return (await run(['xdg-mime', 'default', name, `x-scheme-handler/${registration.scheme}`])).code === 0;
  } catch {
    // A missing program ends here too, since run rejects then.
    return false;
  }
}
