import type { Application, MenuItem, ShellWindow } from '../api';
import type { Shortcut } from './page/watcher';

/** The key codes, which depend neither on modifiers nor on the keyboard layout. */
const keyCodes: Record<string, number> = {
  backspace: 8,
  tab: 9,
  return: 13,
  enter: 13,
  esc: 27,
  escape: 27,
  space: 32,
  pageup: 33,
  pagedown: 34,
  end: 35,
  home: 36,
  left: 37,
  up: 38,
  right: 39,
  down: 40,
  insert: 45,
  delete: 46,
  nummult: 106,
  numadd: 107,
  numsub: 109,
  numdec: 110,
  numdiv: 111,
  plus: 187,
  ';': 186,
  '=': 187,
  ',': 188,
  '-': 189,
  '.': 190,
  '/': 191,
  '`': 192,
  '[': 219,
  '\\': 220,
  ']': 221,
  "'": 222,
};

function getKeyCode(key: string): number | undefined {
  if (/^[a-z0-9]$/.test(key)) return key.toUpperCase().charCodeAt(0);
  const [, kind, number] = /^(f|num)(\d+)$/.exec(key) ?? [];
  if (number) return (kind === 'f' ? 111 : 96) + Number(number);
  return keyCodes[key];
}

/** "CmdOrCtrl+Shift+S" as a key press reports it; null when it names no key. */
export function parseAccelerator(accelerator: string, platform: string): Shortcut | null {
  const parts = accelerator.toLowerCase().split('+');
  const keyCode = getKeyCode(parts.pop() ?? '');
  if (keyCode === undefined) return null;
  const has = (...names: string[]): boolean => names.some((name) => parts.includes(name));
  const isMac = platform === 'darwin';
  const hasCommandOrControl = has('cmdorctrl', 'commandorcontrol');
  return {
    keyCode,
    ctrl: has('ctrl', 'control') || (hasCommandOrControl && !isMac),
    meta: has('cmd', 'command', 'super', 'meta') || (hasCommandOrControl && isMac),
    alt: has('alt', 'option', 'altgr'),
    shift: has('shift'),
  };
}

interface Role {
  accelerator: string;
  macAccelerator: string;
  play(window: ShellWindow, app: Application): void;
}

/** The standard actions that a page can't do by itself, with their usual shortcuts. */
const roles: Record<string, Role> = {
  minimize: { accelerator: 'Ctrl+M', macAccelerator: 'Cmd+M', play: (window) => window.minimize() },
  quit: { accelerator: 'Ctrl+Q', macAccelerator: 'Cmd+Q', play: (_window, app) => app.quit() },
  toggledevtools: {
    accelerator: 'Ctrl+Shift+I',
    macAccelerator: 'Alt+Cmd+I',
    play: (window) => window.webContents.openDevTools(),
  },
  togglefullscreen: {
    accelerator: 'F11',
    macAccelerator: 'Ctrl+Cmd+F',
    play: (window) => window.setFullScreen(!window.isFullScreen()),
  },
};

const getRole = (role = ''): Role | undefined => roles[role.toLowerCase()];

export const playRole = (role: string | undefined, window: ShellWindow, app: Application): void =>
  getRole(role)?.play(window, app);

/**
 * Every item of the menu that a shortcut reaches, with it. Greyed ones come last: their page may have enabled them since, and
 * decides when it hears of the click.
 */
export function listMenuShortcuts(
  menu: MenuItem[],
  platform: string,
): { item: MenuItem; shortcut: Shortcut }[] {
  const listed = menu.flatMap((item) => {
    if (item.visible === false) return [];
    if (item.submenu) return listMenuShortcuts(item.submenu, platform);
    const role = item.enabled === false ? undefined : getRole(item.role);
    if (!item.click && !role) return [];
    const usual = platform === 'darwin' ? role?.macAccelerator : role?.accelerator;
    const accelerator = item.accelerator ?? usual;
    const shortcut = accelerator && parseAccelerator(accelerator, platform);
    return shortcut ? [{ item, shortcut }] : [];
  });
  const isGreyed = ({ item }: { item: MenuItem }): boolean => item.enabled === false;
  return [...listed.filter((each) => !isGreyed(each)), ...listed.filter(isGreyed)];
}
