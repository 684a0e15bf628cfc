import { desktopModules } from '../desktopBridge';
import { getActiveWindow } from './activeWindow';
import { isWindows } from './platform';
import { setWindowBackgroundColor } from './windowBackground';

/** The key of the positional arguments: the projects to open. */
export const positionalArgumentsKey = '_';

export interface AppArguments {
  _: string[];
  [name: string]: string | number | boolean | string[] | null | undefined;
}

export type MessageBoxType = 'info' | 'warning' | 'error';

/** Cached: the call is synchronous IPC. */
let launchArguments: AppArguments | undefined;

const textFields = 'textarea, input, [contenteditable="true"]';

/** The window that shows the page, and the system's dialogs on it. In a browser, what a page can do there. */
export class EditorWindow {
  static setTitle(title: string): void {
    if (!desktopModules) document.title = title;
    else
      desktopModules.window.promises
        .setTitle(title)
        .catch((error) => console.error('Unable to set the window title:', error));
  }

  static setWindowBackgroundColor = setWindowBackgroundColor;

  /** On Windows the values are device pixels. */
  static setBounds(x: number, y: number, width: number, height: number): void {
    if (!desktopModules) return;
    const scale = isWindows() ? window.devicePixelRatio : 1;
    const inWindowPixels = (value: number) => Math.round(value / scale);
    try {
      desktopModules.window.setBounds({
        x: inWindowPixels(x),
        y: inWindowPixels(y),
        width: inWindowPixels(width),
        height: inWindowPixels(height),
      });
    } catch (error) {
      console.warn('Unable to change window bounds', error);
    }
    EditorWindow.show();
  }

  static close(): void {
    desktopModules?.window.close();
  }

  static quit(): void {
    desktopModules?.system.quit();
  }

  /** The window doesn't take the focus. */
  static show(): void {
    desktopModules?.window.showInactive();
  }

  /** A window that the user works in stays, unless forced. */
  static hide(force = false): void {
    if (!desktopModules || (!force && desktopModules.window.isFocused())) return;
    desktopModules.window.hide();
  }

  /** Returns the function that unsubscribes. */
  static onFocus(callback: () => void): () => void {
    if (!desktopModules) return () => {};
    const ownId = desktopModules.window.getId();
    return desktopModules.channels.on('application-window-focus', ({ windowId }) => {
      if (windowId === ownId) callback();
    });
  }

  /** Before the editor needs them: until then, the page has something else to do. */
  static async loadArguments(): Promise<void> {
    const loaded = await desktopModules?.system.promises.getArguments();
    launchArguments ??= loaded && { ...loaded };
  }

  /** The startup arguments: the command line, or the query of the page's URL. */
  static getArguments(): AppArguments {
    if (desktopModules) {
      launchArguments ??= { ...desktopModules.system.getArguments() };
      return launchArguments;
    }
    const query = new URL(window.location.href).searchParams;
    const project = query.get('project');
    return { ...Object.fromEntries(query), [positionalArgumentsKey]: project ? [project] : [] };
  }

  /** There may be no user to answer prompts then. A browser runs no commands, but anybody can write a link with one. */
  static isRunningCommandFromCli(): boolean {
    return !!desktopModules && !!EditorWindow.getArguments()['run-command'];
  }

  /** Whether it only runs a command: nobody ever sees it. */
  static isHidden(): boolean {
    if (!EditorWindow.isRunningCommandFromCli()) return false;
    const { show, 'keep-open': staysOpen } = EditorWindow.getArguments();
    return !show && !staysOpen;
  }

  /** The window stays open after its command: from now on, a user answers prompts. */
  static endCommand(): void {
    delete launchArguments?.['run-command'];
  }

  static removeArguments(names: string[]): void {
    changeQuery((query) => {
      for (const name of names) query.delete(name);
    });
  }

  static addArguments(record: Record<string, string>): void {
    changeQuery((query) => {
      for (const [name, value] of Object.entries(record)) query.set(name, value);
    });
  }

  // These block the page until they are answered.

  static showMessageBox(message: string, type: MessageBoxType = 'info'): void {
    // Nobody would close it.
    if (EditorWindow.isRunningCommandFromCli()) console.warn(message);
    else if (desktopModules) desktopModules.dialog.showMessageBox({ message, type, buttons: ['OK'] });
    else window.alert(message);
  }

  static showYesNoCancelDialog(message: string, type: MessageBoxType = 'info'): 'yes' | 'no' | 'cancel' {
    if (!desktopModules) return window.confirm(message) ? 'yes' : 'no';
    const buttons = ['Yes', 'Cancel', 'No'];
    const answer = desktopModules.dialog.showMessageBox({ message, type, buttons, cancelId: 1 });
    return (['yes', 'cancel', 'no'] as const)[answer] ?? 'cancel';
  }

  static showConfirmDialog(message: string, type: MessageBoxType = 'info'): boolean {
    if (!desktopModules) return window.confirm(message);
    const buttons = ['OK', 'Cancel'];
    return desktopModules.dialog.showMessageBox({ message, type, buttons, cancelId: 1 }) === 0;
  }

  /** Text fields keep the browser's menu, with its "Copy" and "Paste". Elsewhere the editor has menus of its own. */
  static setUpContextMenu(targetWindow: Window = window): void {
    targetWindow.document.addEventListener('contextmenu', (event) => {
      // Not `instanceof Element`: a pop-out window has classes of its own.
      const target = event.target as Element | null;
      if (!target?.closest?.(textFields)) event.preventDefault();
    });
  }

  static openExternalURL(
    url: string,
    { shouldOpenInSameTabIfPossible = false }: { shouldOpenInSameTabIfPossible?: boolean } = {},
  ): void {
    if (!url) return;
    // Projects and extensions bring links along: a script would run in the editor's page, and a file could be a program.
    const base = window.location.href;
    if (!URL.canParse(url, base) || !/^(https?|mailto):/.test(new URL(url, base).href)) {
      console.warn('Only links to websites and mail addresses are opened.');
      return;
    }
    if (desktopModules)
      desktopModules.system.promises
        .openExternal(url)
        // The whole URL may tell who the user is, as for payments.
        .catch((error) =>
          console.error(`Unable to open ${new URL(url, base).host || 'a mail address'}:`, error),
        );
    else if (shouldOpenInSameTabIfPossible) window.location.assign(url);
    else if (url.startsWith('mailto:')) getActiveWindow().open(url, '_blank', 'noopener');
    else if (!openPage(new URL(url, base).href)) EditorWindow.onPageBlocked(url);
  }

  /** Shows the link that the browser didn't let the editor open. The frame sets it. */
  static onPageBlocked: (url: string) => void = () => {};

  /** Returns false when the browser has blocked the page. */
  static openPaymentPage(url: string): boolean {
    if (!desktopModules) return openPage(url);
    EditorWindow.openExternalURL(url);
    return true;
  }

  static isDev(): boolean {
    return desktopModules ? !desktopModules.info.isPackaged : import.meta.env.DEV;
  }

  static isFullScreen(): boolean {
    return desktopModules?.window.isFullScreen() ?? false;
  }

  static toggleMaximize(): void {
    desktopModules?.channels
      .invoke('window-maximize-toggle')
      .catch((error) => console.error('Unable to maximize the window:', error));
  }
}

/** Browsers let only the window that got a click open a page, and only for some seconds. Returns false afterwards. */
function openPage(url: string): boolean {
  // With "noopener", the browser wouldn't tell whether it has. It closes the tab of a download only if that was opened with
  // the URL. The page sees no opener: none of its scripts runs before this function has returned.
  const page = getActiveWindow().open(url, '_blank');
  if (!page) return false;
  page.opener = null;
  return true;
}

/** Changes the query of the page's URL without reloading. The desktop has no such URL. */
function changeQuery(change: (query: URLSearchParams) => void): void {
  if (desktopModules) return;
  const url = new URL(window.location.href);
  change(url.searchParams);
  window.history.replaceState(window.history.state, '', url);
}
