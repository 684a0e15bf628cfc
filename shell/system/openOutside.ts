import { dirname, win32 } from 'node:path';
import type { System } from '../api';
import { type Command, start } from './run';

/** How each system opens a URL, a file or a folder with its default program. */
export function getOpenCommand(platform: string, target: string): Command {
  if (platform === 'darwin') return ['open', target];
  // Not "start", which is a shell builtin and would parse the URL for more commands.
  if (platform === 'win32') return ['rundll32.exe', 'url.dll,FileProtocolHandler', target];
  return ['xdg-open', target];
}

export function getShowCommand(platform: string, path: string): Command {
  if (platform === 'darwin') return ['open', '-R', path];
  // With "/" in the path, or quotes around all of this, it would open the documents folder. No path there has quotes.
  if (platform === 'win32') return ['explorer.exe', `/select,"${win32.normalize(path).replaceAll('"', '')}"`];
  return ['xdg-open', dirname(path)];
}

/** A Mac starts what is in such a folder. Projects can be in folders of any name. */
const startsProgram = (platform: string, path: string): boolean =>
  platform === 'darwin' && /\.app\/*$/i.test(path);

export function connectSystem(platform: string, begin: (command: Command) => Promise<void> = start): System {
  return {
    openExternal: (url) => {
      // An argument that starts with a dash would be taken as an option.
      if (!URL.canParse(url)) return Promise.reject(new Error(`"${url}" is not an address.`));
      return begin(getOpenCommand(platform, url));
    },
    openPath: (path) => {
      const getCommand = startsProgram(platform, path) ? getShowCommand : getOpenCommand;
      // Network folders are only known by their backslashes.
      return begin(getCommand(platform, platform === 'win32' ? win32.normalize(path) : path)).then(
        () => '',
        (error: Error) => error.message,
      );
    },
    showItemInFolder: (path) => begin(getShowCommand(platform, path)),
  };
}
