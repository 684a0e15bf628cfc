/**
 * The application menu is the editor page's: it sends the menu as plain data, in which a click is the name of an
 * event or a link. One menu is shown at a time, the last one sent, and its clicks go to the window that sent it.
 */
import type { MenuItem, ShellWindow } from '@shell/api';
import type { MenuItemTemplate } from './channels';
import type { MainProcess } from './mainProcess';
import { ProductConfig } from './ProductConfig';

type OpenLink = (url: string) => void;

export function buildNativeMenuFromDeclarativeTemplate(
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

export function registerMainMenu({ shell, channels, log }: MainProcess): void {
  const openLink: OpenLink = (url) =>
    void shell.system.openExternal(url).catch((error) => log.error(`Could not open ${url}:`, error));

  channels.on('set-main-menu', ({ window }, template) =>
    shell.menu.setApplicationMenu(buildNativeMenuFromDeclarativeTemplate(window, template, openLink)),
  );
}
