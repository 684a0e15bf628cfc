/**
 * The application menu is the editor page's: it sends the menu as plain data, in which a click is the name of an event
 * or a link. One menu is shown at a time: that of the editor window in which the user works, and else the last one
 * sent. Its clicks go to the window that sent it.
 */
import type { MenuItem, ShellWindow } from '@shell/api';
import type { MenuItemTemplate } from './channels';
import type { Feature, MainProcess } from './mainProcess';
import { openClickedLink } from './outsideLinks';
import { ProductConfig } from './ProductConfig';

type OpenLink = (url: string) => void;

function buildNativeMenuFromDeclarativeTemplate(
  window: ShellWindow,
  template: MenuItemTemplate[],
  openLink: OpenLink,
): MenuItem[] {
  return template.map(({ onClickSendEvent, eventArgs, onClickOpenLink, submenu, ...item }) => ({
    ...item,
    ...(submenu && { submenu: buildNativeMenuFromDeclarativeTemplate(window, submenu, openLink) }),
    ...((onClickSendEvent || onClickOpenLink) && {
      click: () => {
        if (onClickSendEvent) window.webContents.send(onClickSendEvent, ...(eventArgs ? [eventArgs] : []));
        if (onClickOpenLink) openLink(onClickOpenLink);
      },
    }),
  }));
}

/** Shown until the first page has sent its menu. */
export function buildPlaceholderMainMenu(platform: string): MenuItem[] {
  const submenu: MenuItem[] = [{ label: `${ProductConfig.productName} is loading...`, enabled: false }];
  const isMac = platform === 'darwin';
  const windowMenu: MenuItem[] = isMac
    ? [{ role: 'minimize' }, { role: 'zoom' }, { type: 'separator' }, { role: 'front' }]
    : [{ role: 'minimize' }];
  return [
    ...(isMac ? [{ label: ProductConfig.productName, submenu }] : []),
    { label: 'File', submenu },
    { label: 'Edit', submenu },
    { label: 'View', submenu },
    { label: 'Window', role: 'window', submenu: windowMenu },
    { label: 'Help', role: 'help', submenu },
  ];
}

export function registerMainMenu({ shell, channels, log }: MainProcess): Feature {
  const openLink: OpenLink = (url) =>
    void openClickedLink({ shell }, url).catch((error) => log.error(`Could not open ${url}:`, error));
  /** The menu of each editor window, by its id. */
  const menus = new Map<number, MenuItem[]>();

  channels.on('set-main-menu', ({ window }, template) => {
    const menu = buildNativeMenuFromDeclarativeTemplate(window, template, openLink);
    menus.set(window.id, menu);
    const focused = shell.windows.getFocused();
    if (!focused || focused === window || !menus.has(focused.id)) shell.menu.setApplicationMenu(menu);
  });
  // "Save" must save what the user sees.
  shell.app.on('window-focus', ({ id }) => {
    const menu = menus.get(id);
    if (menu) shell.menu.setApplicationMenu(menu);
  });
  return { releaseWindow: (windowId) => void menus.delete(windowId) };
}
