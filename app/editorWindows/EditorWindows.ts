import { isAbsolute } from 'node:path';
import type { PageQuestion, ShellWindow } from '@shell/api';
import type { AppArguments, PageServices } from '../channels';
import { load } from '../loadPage';
import { channelsOf, sendEvent } from '../mainChannels';
import type { MainProcess } from '../mainProcess';
import { keepPageInWindow, openOutsideInstead } from '../outsideLinks';
import { ProductConfig } from '../ProductConfig';
import { askBeforeClosing } from './askBeforeClosing';
import { relayConsole } from './relayConsole';

/** Pop-out windows, into which the editor page renders, are opened under names that start like this. */
const popOutPrefix = 'VarnothWindowPortal';

const editorServices: (keyof PageServices)[] = ['fs', 'window', 'dialog', 'clipboard', 'system'];

/** The values that the page needs on every start. The arguments aren't here: a reloaded page gets new ones. */
const editorConstants: PageQuestion[] = [
  { service: 'system', name: 'getInfo' },
  { service: 'window', name: 'getId' },
  { channel: 'bundled-templates-base-url' },
];

/** The colour that the page gives its pop-out, in the features string: "...,themeBackgroundColor=%23282828". */
export function getThemeBackgroundColor(features: string): string {
  const [, encoded = ''] = /themeBackgroundColor=([^,]*)/.exec(features) ?? [];
  try {
    return decodeURIComponent(encoded) || '#000';
  } catch {
    return '#000';
  }
}

/**
 * The windows that show the editor. They are isolated: the first uses the default storage partition, every further one
 * a partition of its number, and finds there what the window of that number left.
 */
export class EditorWindows {
  /** The first window, and when it closes the oldest that is left. */
  private mainWindow: ShellWindow | null = null;
  private lastFocusedMainWindow: ShellWindow | null = null;
  private windowCounter = 0;
  private readonly popOuts = new Map<string, ShellWindow>();
  private readonly windowArguments = new Map<ShellWindow, AppArguments>();

  constructor(
    private readonly main: MainProcess,
    private readonly mainWindows: Set<ShellWindow>,
    private readonly others: {
      releaseWindow(windowId: number): unknown;
      /** The project that a window has open, as its page names it: by a path, a URL, or an id in the cloud. */
      getOpenProject(windowId: number): string | null;
      /** The window in which an image, a sound or a dialogue of this one is being edited. */
      getExternalEditor(window: ShellWindow): ShellWindow | undefined;
    },
  ) {
    const { shell, channels } = main;
    shell.app.on('window-focus', (window) => {
      if (mainWindows.has(window)) this.lastFocusedMainWindow = window;
    });
    channels.handle('titlebar-set-overlay-options', ({ window }, overlayOptions, popOutName) => {
      const target = popOutName ? this.popOuts.get(popOutName) : window;
      if (shell.platform !== 'darwin') target?.setTitleBarOverlay(overlayOptions);
      target?.setBackgroundColor(overlayOptions.color);
    });
    channels.handle('window-maximize-toggle', ({ window }) =>
      window.isMaximized() ? window.unmaximize() : window.maximize(),
    );
  }

  /** The focused window, or the last one focused. */
  getTargetWindow(): ShellWindow | null {
    return this.lastFocusedMainWindow ?? this.mainWindow;
  }

  /** What the window was opened with. */
  getArguments(window: ShellWindow): AppArguments | undefined {
    return this.windowArguments.get(window);
  }

  /** The window stays open after its command, for the user. */
  endCommand(window: ShellWindow): void {
    const { 'run-command': _command, ...args } = this.getArguments(window)!;
    this.windowArguments.set(window, args);
  }

  /** A window with the number of an earlier one takes its place. */
  createNewWindow(args: AppArguments, number = this.windowCounter++): ShellWindow {
    const { shell, log } = this.main;
    const partition = number > 0 ? `persist:varnoth-window-${number}` : undefined;
    log.info(
      partition
        ? `Creating window #${number} with partition: ${partition}`
        : `Creating window #${number} with the default partition`,
    );

    const isForCommand = !!args['run-command'];
    const window = shell.windows.create({
      title: ProductConfig.productName,
      width: 800,
      height: 600,
      backgroundColor: '#000000',
      partition,
      show: !isForCommand || args['keep-open'] || args.show,
      bridge: { channels: channelsOf('editor'), services: editorServices, constants: editorConstants },
    });
    if (isForCommand) relayConsole(window, args);
    else window.maximize();
    this.mainWindow ??= window;
    this.mainWindows.add(window);
    this.windowArguments.set(window, args);
    const isPrimary = window === this.mainWindow;
    log.info(`Window ${window.id} is window number ${number}${isPrimary ? ', the primary one' : ''}.`);

    this.logProcessId(window, number);
    window.on('closed', () => this.forget(window));
    window.webContents.on('frame-key', (key) => sendEvent(window.webContents, 'key-pressed-in-frame', key));
    askBeforeClosing(this.main, window, () => this.others.getExternalEditor(window));
    window.webContents.on('crashed', () => this.replace(window, number));
    keepPageInWindow(this.main, window.webContents);
    this.decideAboutWindows(window);
    load({ shell, window, path: '/index.html', devTools: args['dev-tools'] }).catch((error) => {
      if (window.isDestroyed()) return;
      log.error('The editor page could not be loaded:', error);
      if (isForCommand) window.destroy();
    });
    return window;
  }

  private logProcessId({ id, webContents }: ShellWindow, number: number): void {
    const { log } = this.main;
    const stop = webContents.on('did-finish-load', async () => {
      stop();
      try {
        const processId = await webContents.getProcessId();
        log.info(`Window ${id} (window number ${number}) is running in renderer process PID: ${processId}`);
      } catch (error) {
        log.warn('Could not get renderer process PID:', error);
      }
    });
  }

  /** The page's process has ended. Opening a project offers what was saved automatically, if that is newer. */
  private async replace(window: ShellWindow, number: number): Promise<void> {
    const { shell, log } = this.main;
    const args = this.getArguments(window);
    const project = this.others.getOpenProject(window.id);
    log.error(`The page of window ${window.id} has ended unexpectedly. Its project: ${project ?? 'none'}`);
    if (!args || args['run-command']) return window.destroy();

    const reopen = { label: project ? 'Reopen the project' : 'Reopen', projects: project ? [project] : [] };
    const choices = project ? [reopen, { label: 'Start without a project', projects: [] }] : [reopen];
    const answer = await shell.dialog.showMessageBox(null, {
      type: 'error',
      message: `${ProductConfig.productName} has stopped working`,
      detail: [
        'Its window ended unexpectedly. The computer may have run out of memory.',
        project &&
          `${isAbsolute(project) ? project : 'The project'} is as you last saved it. If it was saved automatically since then, you can choose that version when it opens.`,
      ]
        .filter(Boolean)
        .join('\n\n'),
      buttons: [...choices.map(({ label }) => label), 'Close'],
      defaultId: 0,
      cancelId: choices.length,
    });
    const choice = choices[answer];
    if (choice) {
      const { 'create-from-example': _template, ...others } = args;
      this.createNewWindow({ ...others, _: choice.projects, 'start-empty': !choice.projects[0] }, number);
    }
    window.destroy();
  }

  private decideAboutWindows(window: ShellWindow): void {
    const { webContents } = window;
    webContents.setWindowOpenHandler(({ url, frameName, features }) =>
      frameName.startsWith(popOutPrefix)
        ? { action: 'allow', options: { backgroundColor: getThemeBackgroundColor(features) } }
        : openOutsideInstead(this.main, url),
    );

    webContents.on('did-create-window', (popOut, { frameName }) => {
      this.popOuts.set(frameName, popOut);
      popOut.on('closed', () => this.popOuts.delete(frameName));
      // Who works in a pop-out works on the project of its editor.
      popOut.on('focus', () => {
        this.lastFocusedMainWindow = window;
      });
      popOut.removeMenu();
      keepPageInWindow(this.main, popOut.webContents);
      popOut.webContents.setWindowOpenHandler(({ url }) => openOutsideInstead(this.main, url));
    });
  }

  private forget(window: ShellWindow): void {
    this.mainWindows.delete(window);
    this.windowArguments.delete(window);
    if (this.lastFocusedMainWindow === window) this.lastFocusedMainWindow = null;
    if (this.mainWindow === window) this.mainWindow = [...this.mainWindows][0] ?? null;
    this.others.releaseWindow(window.id);
  }
}
