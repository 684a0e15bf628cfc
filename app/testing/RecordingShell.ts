/**
 * A fake desktop shell for tests: it shows nothing and records every call, while the test simulates the pages and the
 * system. It can be any platform.
 */
import {
  type ApplicationEvents,
  type ChannelEvent,
  type ChannelHandler,
  type Cookie,
  type DesktopShell,
  Emitter,
  type JumpListTask,
  type MenuItem,
  type PageService,
  type Rectangle,
  type ShellView,
  type ShellWindow,
  type ViewContent,
  type ViewEvents,
  type WebContents,
  type WebContentsEvents,
  type WindowEvents,
  type WindowOpenRequest,
  type WindowOptions,
} from '@shell/api';
import { typeChannels } from '../mainChannels';
import type { MainProcess } from '../mainProcess';

/** An embedded page. */
export class RecordingView implements ShellView {
  readonly events = new Emitter<ViewEvents>();
  /**
   * The app listens through `on` and the test emits through `events`: both are the same emitter.
   */
  readonly on = this.events.on;
  /**
   * Each entry is one whole message, with the name of the event first.
   */
  readonly sent: unknown[][] = [];
  hasFocus = false;
  private bounds = { x: 0, y: 0, width: 0, height: 0 };
  private isGone = false;

  constructor(
    readonly window: RecordingWindow,
    readonly content: ViewContent,
  ) {}

  getBounds = (): Rectangle => this.bounds;
  setBounds(bounds: Rectangle): void {
    this.bounds = bounds;
  }
  focus(): void {
    this.hasFocus = true;
  }
  send = (...message: unknown[]): void => void this.sent.push(message);
  isDestroyed = (): boolean => this.isGone;
  /**
   * Only the flag changes. The view stays in `views` of its window, where a test can still look at
   * it.
   */
  destroy(): void {
    this.isGone = true;
  }
}

/**
 * A window keeps its own state and calls, while the shell holds what concerns several windows:
 * which ones are open and which has the focus. Nothing is loaded or drawn. Events of the page that
 * the methods here don't emit have to be emitted by the test through `pageEvents`.
 */
export class RecordingWindow implements ShellWindow {
  readonly events = new Emitter<WindowEvents>();
  readonly on = this.events.on;
  readonly pageEvents = new Emitter<WebContentsEvents>();
  /** The calls on the window, in order: "focus", "setTitle Demo". */
  readonly calls: string[] = [];
  /** The events that were sent to its page. */
  readonly sent: unknown[][] = [];
  /** The views that were ever embedded in its page. */
  readonly views: RecordingView[] = [];
  url = '';
  /**
   * Until the app sets a handler, pages may not open windows.
   */
  decideAboutWindow: Parameters<WebContents['setWindowOpenHandler']>[0] = () => ({ action: 'deny' });
  readonly webContents: WebContents;
  readonly partition: string;
  private isGone = false;
  private maximized = false;
  private minimized = false;
  private title: string;

  constructor(
    readonly id: number,
    readonly options: WindowOptions,
    private readonly shell: RecordingShell,
  ) {
    this.title = options.title ?? '';
    // A window without a partition takes that of its parent: a child of "persist:varnoth-window-1"
    // gets the same, and a first window gets "default". Cookies are looked up by this name.
    this.partition = options.partition ?? options.parent?.partition ?? 'default';
    const isDestroyed = () => this.isGone;
    // The ids of pages differ from those of windows, so code that confuses them fails in tests:
    // window 1 has page 1001.
    this.webContents = {
      id: id + 1000,
      on: this.pageEvents.on,
      isDestroyed,
      getURL: () => this.url,
      // Only the address is kept. No navigation event follows, so a test that needs one emits it.
      loadURL: async (url) => {
        this.url = url;
      },
      reload: () => this.calls.push('reload'),
      // The message is stored as an array: `send('save-and-close')` adds ['save-and-close'].
      send: (...message) => this.sent.push(message),
      executeJavaScript: async () => null,
      getProcessId: async () => 4242,
      openDevTools: () => {
        this.calls.push('openDevTools');
        this.pageEvents.emit('devtools-opened');
      },
      setWindowOpenHandler: (decide) => {
        this.decideAboutWindow = decide;
      },
    };
  }

  /** Simulates `window.open`: returns the new window, or null if it is refused. */
  openFromPage(request: WindowOpenRequest): RecordingWindow | null {
    const decision = this.decideAboutWindow(request);
    if (decision.action === 'deny') return null;
    // Created through the shell, so that the new window counts as open and gets the next id.
    const child = this.shell.windows.create(decision.options);
    this.pageEvents.emit('did-create-window', child, request);
    return child;
  }

  /** Simulates a navigation of the main frame: returns whether it is allowed. */
  navigateFromPage(url: string): boolean {
    let isAllowed = true;
    // The result is read right after the event, so a listener can only refuse the navigation while
    // it is being called, not after an `await`.
    this.pageEvents.emit(
      'will-navigate',
      {
        preventDefault: () => {
          isAllowed = false;
        },
      },
      url,
    );
    return isAllowed;
  }

  destroy(): void {
    // A second call does nothing, so `closed` is emitted once, even if one of its listeners
    // destroys the window again.
    if (this.isGone) return;
    // The flag and the list of the shell change before the events, so listeners already find the
    // window destroyed and missing from `getAll`.
    this.isGone = true;
    this.shell.forget(this);
    this.pageEvents.emit('destroyed');
    this.events.emit('closed');
    // Checked after the listeners of `closed`, so a window that one of them opens keeps the app
    // running.
    if (this.shell.windows.getAll().length === 0) this.shell.events.emit('window-all-closed');
  }
  /**
   * Closes without asking the page. A test simulates unsaved changes by emitting
   * `will-prevent-unload` itself.
   */
  close(): void {
    this.destroy();
  }
  focus(): void {
    this.calls.push('focus');
    // Set before the events, so their listeners already see the new focus. The window that had it
    // before gets no event.
    this.shell.focused = this;
    this.events.emit('focus');
    this.shell.events.emit('window-focus', this);
  }
  maximize(): void {
    this.calls.push('maximize');
    this.maximized = true;
  }
  unmaximize(): void {
    this.calls.push('unmaximize');
    this.maximized = false;
  }
  /**
   * Unlike `restore`, this leaves no entry in `calls`.
   */
  minimize(): void {
    this.minimized = true;
  }
  restore(): void {
    this.calls.push('restore');
    this.minimized = false;
  }
  isDestroyed = (): boolean => this.isGone;
  /**
   * Derived from the one `focused` window of the shell, so two windows can't have the focus at
   * once.
   */
  isFocused = (): boolean => this.shell.focused === this;
  /**
   * Depends only on the options the window was created with: `show` and `hide` are recorded but
   * don't change it.
   */
  isVisible = (): boolean => this.options.show !== false;
  isMaximized = (): boolean => this.maximized;
  isMinimized = (): boolean => this.minimized;
  isFullScreen = (): boolean => false;
  getTitle = (): string => this.title;
  getBounds = () => ({ x: 0, y: 0, width: this.options.width ?? 800, height: this.options.height ?? 600 });
  setTitle(title: string): void {
    this.title = title;
  }
  show = (): void => void this.calls.push('show');
  showInactive = (): void => void this.calls.push('showInactive');
  hide = (): void => void this.calls.push('hide');
  setFullScreen = (isFullScreen: boolean): void => void this.calls.push(`setFullScreen ${isFullScreen}`);
  /**
   * Recorded only: `getBounds` goes on returning the size from the options, or 800 by 600.
   */
  setBounds = (bounds: object): void => void this.calls.push(`setBounds ${JSON.stringify(bounds)}`);
  getBackgroundColor = (): string => '#000000';
  setBackgroundColor = (color: string): void => void this.calls.push(`setBackgroundColor ${color}`);
  setTitleBarOverlay = ({ color, symbolColor }: { color: string; symbolColor: string }): void =>
    void this.calls.push(`setTitleBarOverlay ${color} ${symbolColor}`);
  addView(content: ViewContent): RecordingView {
    const view = new RecordingView(this, content);
    this.views.push(view);
    return view;
  }
  removeMenu = (): void => void this.calls.push('removeMenu');
  /**
   * Blocking has no effect here. The caller still gets a function, as it may want to end the block
   * later.
   */
  block = () => () => {};
  setMenuBarVisibility = (isVisible: boolean): void =>
    void this.calls.push(`setMenuBarVisibility ${isVisible}`);
}

/**
 * The app uses it like a real shell, while a test reads `calls` and the public fields, changes
 * `answers`, and plays the other side: `events` for the system, `sendFromPage` for pages. Quitting
 * and exiting are only recorded, so the test goes on after them.
 */
export class RecordingShell implements DesktopShell {
  readonly events = new Emitter<ApplicationEvents>();
  readonly isHeadless = false;
  /** The calls on the system and the application: "openExternal https://...". */
  readonly calls: string[] = [];
  focused: RecordingWindow | null = null;
  menuItems: MenuItem[] | null = null;
  clipboardText = '';
  cookies: Cookie[] = [];
  /** The user's queued answers to the next dialogs. */
  answers = { messageBox: 0, open: [] as string[], save: null as string | null };
  workArea = { x: 0, y: 0, width: 1920, height: 1040 };
  /** The handlers of the app's own schemes. */
  readonly schemes = new Map<string, Parameters<DesktopShell['protocol']['handle']>[1]>();
  /**
   * All ways of registering share this map, so a later handler of the same name replaces the
   * earlier one.
   */
  private readonly handlers = new Map<string, ChannelHandler>();
  /**
   * A set keeps the order of insertion, so the first entry of `getAll` is the oldest open window.
   */
  private readonly open = new Set<RecordingWindow>();
  private nextWindowId = 1;

  readonly app: DesktopShell['app'];

  constructor(
    readonly platform = 'linux',
    readonly folder = '/tmp/recording-shell',
  ) {
    // Built here because the platform decides which parts it has. Spreading false adds nothing, so
    // on Linux both `dock` and `jumpList` are absent and not just empty.
    this.app = {
      name: 'Kelvaro',
      isPackaged: true,
      on: this.events.on,
      // Only forms the path, for instance "/tmp/recording-shell/userData". The folder is not
      // created.
      getPath: (name) => `${this.folder}/${name}`,
      getLaunchCommand: () => ['/opt/kelvaro/kelvaro'],
      exitCode: 0,
      // Null says that no other instance runs, so the app under test goes on starting.
      // `passToRunningInstance` answers the same.
      requestSingleInstanceLock: async () => {
        this.calls.push('requestSingleInstanceLock');
        return null;
      },
      passToRunningInstance: async () => {
        this.calls.push('passToRunningInstance');
        return null;
      },
      setAsDefaultProtocolClient: async (scheme) => {
        this.calls.push(`setAsDefaultProtocolClient ${scheme}`);
        return true;
      },
      focus: () => void this.calls.push('app.focus'),
      quit: () => void this.calls.push('quit'),
      // The default is read at the time of the call, so `exit()` records the exit code that the
      // app has set by then.
      exit: (code = this.app.exitCode) => void this.calls.push(`exit ${code}`),
      ...(this.platform === 'darwin' && {
        dock: {
          setMenu: (items: MenuItem[]) =>
            void this.calls.push(`dock menu ${items.map(({ label }) => label).join()}`),
          setIcon: (path: string) => void this.calls.push(`dock icon ${path}`),
        },
      }),
      ...(this.platform === 'win32' && {
        jumpList: {
          setTasks: (tasks: JumpListTask[]) => void this.calls.push(`jump list ${JSON.stringify(tasks)}`),
          setAppUserModelId: (id: string) => void this.calls.push(`appUserModelId ${id}`),
        },
      }),
    };
  }

  readonly windows = {
    create: (options: WindowOptions = {}): RecordingWindow => {
      const window = new RecordingWindow(this.nextWindowId++, options, this);
      this.open.add(window);
      return window;
    },
    // A copy, so windows can be closed while a caller goes through the list.
    getAll: (): RecordingWindow[] => [...this.open],
    getFocused: (): RecordingWindow | null => this.focused,
  };

  readonly channels: DesktopShell['channels'] = {
    handle: (channel, handler) => void this.handlers.set(channel, handler),
    handleSync: (channel, handler) => void this.handlers.set(channel, handler),
    on: (channel, listener) => {
      this.handlers.set(channel, listener);
      // Removes whatever handler the channel has by then, since handlers are known by name only.
      return () => this.handlers.delete(channel);
    },
    provide: (service: string, functions: PageService) => {
      // The function `showOpenDialog` of the service `dialog` becomes the channel
      // "dialog.showOpenDialog".
      for (const [name, run] of Object.entries(functions)) this.handlers.set(`${service}.${name}`, run);
    },
  };

  /**
   * Simulates a message from a window's page, and returns the handler's result. Service functions are named like
   * "fs.exists".
   */
  async sendFromPage(window: RecordingWindow, channel: string, ...args: unknown[]): Promise<unknown> {
    const handler = this.handlers.get(channel) as
      | ((event: ChannelEvent, ...args: unknown[]) => unknown)
      | undefined;
    // As the method is async, the test gets a rejected promise with the name of the channel. A
    // handler that throws is reported in the same way.
    if (!handler) throw new Error(`Nobody handles "${channel}".`);
    return handler({ sender: window.webContents, window }, ...args);
  }

  /** Simulates a request of an embedded page. */
  async sendFromView(view: RecordingView, ...args: unknown[]): Promise<unknown> {
    // The channel comes from the bridge in the view's content. Unlike in `sendFromPage`, the event
    // also carries the view.
    const channel = 'bridge' in view.content ? view.content.bridge.request : '';
    const handler = this.handlers.get(channel) as (event: ChannelEvent, ...args: unknown[]) => unknown;
    return handler({ sender: view.window.webContents, window: view.window, view }, ...args);
  }

  readonly menu: DesktopShell['menu'] = {
    setApplicationMenu: (menu) => {
      this.menuItems = menu;
    },
  };

  /**
   * The answers are not used up: each dialog gets the current value until the test sets another.
   * File dialogs leave no entry in `calls`.
   */
  readonly dialog: DesktopShell['dialog'] = {
    showMessageBox: async (_parent, { message }) => {
      this.calls.push(`message box ${message}`);
      // The index of the button the user is supposed to have chosen.
      return this.answers.messageBox;
    },
    showOpenDialog: async () => this.answers.open,
    showSaveDialog: async () => this.answers.save,
  };

  /**
   * Kept in memory, so tests don't touch the clipboard of the machine they run on.
   */
  readonly clipboard: DesktopShell['clipboard'] = {
    readText: async () => this.clipboardText,
    writeText: async (text) => {
      this.clipboardText = text;
    },
  };

  readonly protocol: DesktopShell['protocol'] = {
    servePages: (folder) => void this.calls.push(`servePages ${folder}`),
    getPageUrl: (path) => `http://kelvaro.localhost${path}`,
    getGameUrl: (folder) => `http://play.localhost${folder}`,
    // Stored for the test, which can take the handler from `schemes` and call it as a page's
    // request would.
    handle: (scheme, handler) => void this.schemes.set(scheme, handler),
    isHandled: (scheme) => this.schemes.has(scheme),
    getSchemeUrl: (scheme, rest) => `http://${scheme}.localhost/${rest}`,
  };

  readonly session: DesktopShell['session'] = {
    // Only the default partition has the cookies, so a window with a partition of its own finds
    // none.
    getCookies: async (_, partition) => (partition === 'default' ? this.cookies : []),
  };

  readonly system: DesktopShell['system'] = {
    openExternal: async (url) => void this.calls.push(`openExternal ${url}`),
    openPath: async (path) => {
      this.calls.push(`openPath ${path}`);
      return '';
    },
    showItemInFolder: async (path) => void this.calls.push(`showItemInFolder ${path}`),
  };

  /** "Encrypted" texts are reversed. */
  readonly secrets: DesktopShell['secrets'] = {
    // Linux is the default platform, so a test that needs encryption has to choose another one.
    isAvailable: () => this.platform !== 'linux',
    // Reversing twice restores the text: "abc" becomes "cba" and then "abc" again. It works on
    // bytes, so characters of several bytes survive as well.
    encrypt: (text) => Buffer.from(text).reverse(),
    // `reverse` changes its buffer in place, so it is applied to a copy and the caller's bytes
    // stay as they are.
    decrypt: (bytes) => Buffer.from(bytes).reverse().toString(),
  };

  readonly screen: DesktopShell['screen'] = {
    getWorkArea: async () => this.workArea,
    getGraphicsCardVendors: async () => [],
  };

  /**
   * Called by a window when it is destroyed. The focus doesn't move on to another window: nobody
   * has it until `focus` is called.
   */
  forget(window: RecordingWindow): void {
    this.open.delete(window);
    if (this.focused === window) this.focused = null;
  }
}

/**
 * Narrows the types of the main process, so that tests reach the recordings without casts.
 */
interface TestProcess extends MainProcess {
  shell: RecordingShell;
  mainWindows: Set<RecordingWindow>;
  logged: string[];
}

/** What a feature is registered with, around a recording shell. `logged` holds the lines of its log. */
export function createTestProcess(shell = new RecordingShell()): TestProcess {
  const logged: string[] = [];
  // All levels of the log write here, so the lines don't show which one was used. Values are
  // joined as text: `info('a', 1)` adds "a 1", and an error adds its name and message without the
  // stack.
  const write = (...values: unknown[]): void => void logged.push(values.map(String).join(' '));
  return {
    shell,
    channels: typeChannels(shell.channels),
    mainWindows: new Set(),
    log: { verbose: write, info: write, warn: write, error: write },
    logged,
  };
}
