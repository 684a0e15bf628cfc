/*
 * Starts a local page server, wires windows, application life cycle and browser processes around
 * it, and returns them as one shell object. Pages get their content from the server. What happens
 * in a window comes back through callbacks, which pass it on to the application or the current
 * menu. The windows, the application and the browsers refer to one another, so the order of
 * construction matters: callbacks read later constants only when they run, and the browsers are
 * handed to the windows last.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import type { DesktopShell, MenuItem, Protocol, Session, ShellOptions } from '../api';
import { ShellDialogs } from '../dialogs/ShellDialogs';
import { ShellApplication } from '../ShellApplication';
import { connectSystem } from '../system/openOutside';
import { openSecretStorage } from '../system/secretStorage';
import { Browsers } from './Browsers';
import { ChromiumClipboard } from './ChromiumClipboard';
import { ChromiumWindows } from './ChromiumWindows';
import { isCookieSentTo } from './isCookieSentTo';
import { listMenuShortcuts, playRole } from './menuShortcuts';
import { PageChannels } from './PageChannels';
import { getSchemeHost, hostRule, PageServer, programOrigin } from './PageServer';
import { getProfilesFolder } from './profiles';

/**
 * On Linux, one non-empty variable of the two is enough. Other platforms count as having a screen
 * without a check.
 */
const hasScreen = (platform: string): boolean =>
  platform !== 'linux' || !!(process.env['DISPLAY'] || process.env['WAYLAND_DISPLAY']);

/** The desktop shell on the Chromium-family browser of this computer. */
export async function openChromiumShell(options: ShellOptions): Promise<DesktopShell> {
  // The environment only fills in options that are undefined. Any non-empty KELVARO_HEADLESS
  // counts, so "0" also means headless. An unknown KELVARO_DIALOGS leaves `dialogs` undefined, and
  // the choice below then depends on `isHeadless`.
  const {
    platform = process.platform,
    browser: program = process.env['KELVARO_BROWSER'],
    isHeadless = !!process.env['KELVARO_HEADLESS'] || !hasScreen(platform),
    dialogs = (['windows', 'system'] as const).find((means) => means === process.env['KELVARO_DIALOGS']),
    developmentServer,
    reportError,
  } = options;
  // An empty string is refused like a missing one, before the server starts, so nothing has to be
  // shut down.
  if (!program)
    throw new Error('KELVARO_BROWSER must name the Chromium, Chrome or Edge that shows the windows.');

  const server = await PageServer.start(options.icon);
  const channels = new PageChannels();
  let menuItems: MenuItem[] | null = null;
  // Computed anew on each call, so a replaced menu counts at once. Before any menu is set, the
  // list is empty.
  const listShortcuts = () => listMenuShortcuts(menuItems ?? [], platform);

  const shared = {
    server,
    channels,
    origin: developmentServer ? new URL(developmentServer).origin : programOrigin,
    pageScripts: readFileSync(join(options.scripts, 'page.js'), 'utf8'),
    reportError,
    getShortcuts: () => listShortcuts().map(({ shortcut }) => shortcut),
  };
  // These callbacks use `app`, which is declared further down: none of them may run before it is
  // assigned.
  const windows = new ChromiumWindows(shared, isHeadless, {
    onFocusChange: (window) => app.events.emit(window.isFocused() ? 'window-focus' : 'window-blur', window),
    onShortcut: (window, pressed) => {
      // The menu may have changed since the page was told of it.
      const item = listShortcuts().find(({ shortcut }) => isDeepStrictEqual(shortcut, pressed))?.item;
      // An item's own click handler wins over its role. If the shortcut has left the menu,
      // `playRole` receives an undefined role.
      if (item?.click) item.click();
      else playRole(item?.role, window, app);
    },
    onFailure: (error) => {
      reportError('Could not open a window:', error.message);
      app.exitCode = 1;
    },
    onClosed: () => {
      if (windows.getAll().length === 0) app.handleAllClosed();
    },
  });
  const app = new ShellApplication(
    {
      name: options.name,
      isPackaged: !developmentServer,
      platform,
      launchCommand: options.launchCommand,
      endProcess: options.endProcess ?? process.exit,
    },
    {
      closeWindows: () => {
        const open = windows.getAll();
        for (const window of open) window.close();
        return open.length > 0;
      },
      // The browsers go first, because their pages may still request something from the server
      // while they close.
      end: async () => {
        await browsers.closeAll();
        server.close();
      },
    },
  );
  // Needs the server's port and the application's user data path, so it can't be created before
  // those two.
  const browsers = new Browsers(
    {
      applicationName: options.name,
      program,
      folder: getProfilesFolder(program, app.getPath('userData')),
      hostRule: hostRule(server.port),
    },
    windows,
  );
  // Closes the circle: `Browsers` takes the windows in its constructor, so they can only learn of
  // it afterwards.
  windows.browsers = browsers;

  const protocol: Protocol = {
    servePages: (folder) => server.servePages(folder),
    getPageUrl: (path) => `${developmentServer?.replace(/\/$/, '') ?? programOrigin}${path}`,
    getGameUrl: (folder, owner, processNumber) => server.getGameUrl(folder, owner, processNumber),
    handle: (scheme, handler) => server.handleScheme(scheme, handler),
    isHandled: (scheme) => server.isSchemeHandled(scheme),
    getSchemeUrl: (scheme, rest) => `http://${getSchemeHost(scheme)}/${rest}`,
  };
  // The browser is asked for its cookies without naming a URL, so they are filtered here. Without
  // a browser for the partition the result is empty.
  const session: Session = {
    getCookies: async (url, partition) => {
      const browser = await browsers.get(partition);
      const cookies = (await browser?.conversation.send('Storage.getCookies', {}))?.cookies ?? [];
      return cookies.filter((cookie) => isCookieSentTo(cookie, new URL(url)));
    },
  };

  return {
    platform,
    isHeadless,
    app,
    windows,
    channels,
    protocol,
    session,
    menu: {
      // The menu is stored before the pages are told, since the shortcuts they can ask for are
      // derived from it.
      setApplicationMenu: (menu) => {
        menuItems = menu;
        for (const window of windows.getAll()) window.webContents.giveShortcuts();
      },
    },
    dialog: new ShellDialogs(
      {
        applicationName: options.name,
        platform,
        means: dialogs ?? (isHeadless ? 'nobody' : 'system'),
        log: (message) => reportError(message),
      },
      windows,
      protocol,
    ),
    clipboard: new ChromiumClipboard(browsers, protocol),
    system: connectSystem(platform),
    secrets: openSecretStorage(platform, options.name),
    screen: {
      // The work area is read through the page of the first window, hence the error when none is
      // open.
      getWorkArea: async () => {
        const [window] = windows.getAll();
        if (!window) throw new Error('The screen is only known while a window is open.');
        return window.webContents.getWorkArea();
      },
      getGraphicsCardVendors: async () => {
        const browser = await browsers.get('default');
        const information = await browser?.conversation.send('SystemInfo.getInfo', {});
        return information?.gpu.devices.map(({ vendorId }) => vendorId) ?? [];
      },
    },
  };
}
