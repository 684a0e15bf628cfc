/*
 * Connects the channels that editor pages call to the shell: files, the window, dialogs, the
 * clipboard and the system. Most handlers pass the call on and act on the window that it came
 * from, so a page can't name another one. Paths from dialogs and from the command line are
 * converted for pages on their way out. The facts about the system are gathered once, at
 * registration, while arguments are looked up for each call. It also tells the main windows about
 * focus changes, and returns the cleanup for temporary folders.
 */
import { release, userInfo } from 'node:os';
import type { ShellWindow } from '@shell/api';
import type { AppArguments, SystemInfo } from '../channels';
import { claimTemporaryFolder, removeTemporaryFolders } from '../files/claimTemporaryFolder';
import { toPagePath } from '../files/toPagePath';
import { sendEvent } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import { openClickedLink } from '../outsideLinks';
import { fileService } from './fileService';
import { readLocalServerUrl } from './readLocalServerUrl';

/** On Windows users have no uid. */
const getUserId = (): string => {
  // Node reports -1 there, which becomes an empty text.
  const { uid } = userInfo();
  return uid < 0 ? '' : String(uid);
};

/** What editor pages call directly: files, their own window, dialogs, the clipboard and the system. */
export function registerPageServices(
  { shell, channels, mainWindows, log }: MainProcess,
  getArguments: (window: ShellWindow) => AppArguments,
): Feature {
  const { app, dialog, clipboard, protocol, system } = shell;
  channels.provide('fs', fileService);

  channels.provide('window', {
    getId: ({ window }) => window.id,
    setTitle: ({ window }, title) => window.setTitle(title),
    setBounds: ({ window }, bounds) => window.setBounds(bounds),
    getBounds: ({ window }) => window.getBounds(),
    show: ({ window }) => window.show(),
    showInactive: ({ window }) => window.showInactive(),
    hide: ({ window }) => window.hide(),
    isFocused: ({ window }) => window.isFocused(),
    isFullScreen: ({ window }) => window.isFullScreen(),
    close: ({ window }) => window.close(),
    openDevTools: ({ window }) => window.webContents.openDevTools(),
  });

  const nameForPage = (path: string): string => toPagePath(path, shell.platform);

  channels.provide('dialog', {
    showMessageBox: ({ window }, options) => dialog.showMessageBox(window, options),
    showOpenDialog: async ({ window }, options) =>
      (await dialog.showOpenDialog(window, options)).map(nameForPage),
    showSaveDialog: async ({ window }, options) => {
      const path = await dialog.showSaveDialog(window, options);
      // Without a chosen path there is nothing to convert, and the empty result goes to the page
      // as it is.
      return path && nameForPage(path);
    },
  });

  channels.provide('clipboard', {
    readText: () => clipboard.readText(),
    writeText: (_event, text) => clipboard.writeText(text),
  });

  // All windows get this same object. A variable or working folder that changes after registration
  // doesn't show in it.
  const info: SystemInfo = {
    platform: shell.platform,
    architecture: process.arch,
    systemVersion: release(),
    isPackaged: app.isPackaged,
    workingFolder: process.cwd(),
    applicationFolder: import.meta.dirname,
    executablePath: process.execPath,
    temporaryFolder: app.getPath('temp'),
    homeFolder: app.getPath('home'),
    documentsFolder: app.getPath('documents'),
    downloadsFolder: app.getPath('downloads'),
    userDataFolder: app.getPath('userData'),
    userId: getUserId(),
    servicesUrl: readLocalServerUrl('KELVARO_SERVICES_URL', log),
    platformUrl: readLocalServerUrl('KELVARO_PLATFORM_URL', log),
  };
  channels.provide('system', {
    getInfo: () => info,
    getArguments({ window }) {
      const args = getArguments(window);
      // Only the positional arguments are converted, in a copy, so the arguments that getArguments
      // returned stay unchanged.
      return { ...args, _: args._.map(nameForPage) };
    },
    getGraphicsCardVendors: () => shell.screen.getGraphicsCardVendors(),
    openExternal: (_event, url) => openClickedLink({ shell }, url),
    openPath: (_event, path) => system.openPath(path),
    showItemInFolder: (_event, path) => system.showItemInFolder(path),
    getGameUrl: (_event, folder, owner, processNumber) => protocol.getGameUrl(folder, owner, processNumber),
    // The user's number in the prefix keeps users who share a temporary folder apart: the name "x"
    // becomes "x501-" for user 501, and "x-" where there is no number. The window's id records who
    // holds the folder.
    claimTemporaryFolder: ({ window }, name) =>
      claimTemporaryFolder(info.temporaryFolder, `${name}${info.userId}-`, window.id),
    quit: () => app.quit(),
  });

  for (const change of ['focus', 'blur'] as const)
    app.on(`window-${change}`, (changed) => {
      // Each main window hears of the change, also when another kind of window gained or lost the
      // focus; isEditor tells the two cases apart.
      const focused = { windowId: changed.id, isEditor: mainWindows.has(changed) };
      for (const window of mainWindows)
        sendEvent(window.webContents, `application-window-${change}`, focused);
    });
  // The counterpart of claimTemporaryFolder above: it takes away what was claimed for a window.
  return { releaseWindow: removeTemporaryFolders };
}
