/**
 * Where the windows' pages come from: the folder of built pages, or the development server while the app is run from
 * its sources.
 */
import { readFile } from 'node:fs/promises';
import { resolve, sep } from 'node:path';
import type { DesktopShell, ShellWindow } from '@shell/api';
import type { Log } from './log';

/** A second development server, for another checkout for instance, has its URL in the environment. */
export const getDevelopmentServer = (): string =>
  (process.env['VARNOTH_DEV_SERVER_URL'] || 'http://localhost:3000').replace(/\/+$/, '');

/** Shows a page of the app, as "/index.html", in a window. */
export async function load({
  shell,
  window,
  path,
  devTools = false,
}: {
  shell: DesktopShell;
  window: ShellWindow;
  path: string;
  devTools?: boolean;
}): Promise<void> {
  if (devTools || !shell.app.isPackaged) window.webContents.openDevTools();
  await window.webContents.loadURL(shell.protocol.getPageUrl(path));
}

/** Handles the app's own scheme, through which pages reach scripts from wherever they were loaded. */
export function registerVnideProtocol({
  shell,
  log,
  pageFolder,
}: {
  shell: DesktopShell;
  log: Log;
  pageFolder: string;
}): void {
  shell.protocol.handle('vnide', async (rest, { method, referrer }) => {
    if (!shell.app.isPackaged)
      return fetch(`${getDevelopmentServer()}/${rest}`, { method, referrer, referrerPolicy: 'unsafe-url' });
    const headers = { 'Content-Type': 'text/javascript' };
    try {
      const root = resolve(pageFolder);
      const path = resolve(root, `./${decodeURIComponent(rest.replace(/[?#].*$/s, ''))}`);
      if (!path.startsWith(root + sep)) throw new Error('It lies outside the page folder.');
      return new Response(await readFile(path), { headers });
    } catch (error) {
      log.error(`Could not read vnide://${rest}:`, error);
      return new Response(null, { headers });
    }
  });
  if (!shell.protocol.isHandled('vnide')) console.error('Error while registering vnide protocol.');
}
