/**
 * The desktop shell: windows, menus, dialogs and what else a desktop application needs of its system, with a
 * conventional desktop API. Everything above it knows only this file, so that another host can be substituted.
 */

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Subscribes to an event; returns an unsubscribe function. */
export type Subscribe<Events extends Record<string, unknown[]>> = <Name extends keyof Events>(
  event: Name,
  listener: (...args: Events[Name]) => void,
) => () => void;

/** A typed event emitter. */
export { Emitter } from './Emitter';

/** An event whose default action a listener may cancel. */
export interface CancellableEvent {
  preventDefault(): void;
}

// ---------------------------------------------------------------------------------------------- Application

export type ApplicationEvents = {
  /** A second instance was launched while this one is running. */
  'second-instance': [
    launch: {
      commandLine: string[];
      workingDirectory: string;
      data: unknown;
      /** The second instance waits for this, however long it takes. */
      answer(answer: unknown): void;
    },
  ];
  /** The system asks for a URL of the app's own scheme to be opened (macOS). */
  'open-url': [event: CancellableEvent, url: string];
  /** The app is about to quit: an instance launched from now on gets its own process. */
  'window-all-closed': [];
  /** A window of the app gained the focus, whatever kind it is. */
  'window-focus': [window: ShellWindow];
  'window-blur': [window: ShellWindow];
  /** The process is about to end: last chance for short, synchronous work. */
  quit: [exitCode: number];
};

/** A folder of the user, or of the app (`userData`: where it keeps its own files). */
export type FolderName = 'userData' | 'temp' | 'home' | 'documents' | 'downloads' | 'desktop';

export interface Application {
  /** The name that the user sees; the folder `userData` is named after it. */
  readonly name: string;
  /** False while the app runs against the development server. */
  readonly isPackaged: boolean;
  readonly on: Subscribe<ApplicationEvents>;
  getPath(folder: FolderName): string;
  /** The command that starts this app again: executable, then arguments. */
  getLaunchCommand(): string[];
  /** The exit code of a process that ends because its last window was closed. */
  exitCode: number;
  /**
   * Null if this process is now the only instance; otherwise the data went to the running one ("second-instance"), and
   * this is its answer: undefined if it ended before.
   */
  requestSingleInstanceLock(data: unknown): Promise<{ answer: unknown } | null>;
  /** The same, but this process doesn't become the instance to which others pass their data. */
  passToRunningInstance(data: unknown): Promise<{ answer: unknown } | null>;
  /** Makes the app the system's handler of URLs that start with this scheme. */
  setAsDefaultProtocolClient(scheme: string): Promise<boolean>;
  /** Takes the focus from the active application (macOS). */
  focus(): void;
  /** Closes every window, then ends the process. */
  quit(): void;
  /** Ends the process, and every process that the shell started, at once. */
  exit(exitCode?: number): void;
  /** The dock icon and its menu (macOS); absent where the system has none. */
  readonly dock?: { setMenu(items: MenuItem[]): void; setIcon(imagePath: string): void };
  /** The task list of the task bar button (Windows); absent elsewhere. */
  readonly jumpList?: { setTasks(tasks: JumpListTask[]): void; setAppUserModelId(id: string): void };
}

export interface JumpListTask {
  title: string;
  description: string;
  program: string;
  arguments: string;
  iconPath: string;
  iconIndex: number;
}

// -------------------------------------------------------------------------------------------------- Windows

export interface WindowOptions {
  /** 800 by 600 by default. */
  width?: number;
  height?: number;
  /** Without a position, the window opens over its parent, or in the middle of the screen. */
  x?: number;
  y?: number;
  /** Width and height are those of the page, without the window's frame. */
  useContentSize?: boolean;
  /** Shown until the page has a title of its own. */
  title?: string;
  backgroundColor?: string;
  /** False keeps the window off the screen and out of the task bar for its whole life. */
  show?: boolean;
  /** A window that closes with this one and stays above it where the system can do that. */
  parent?: ShellWindow | null;
  /** The parent takes no input while this window is open. */
  modal?: boolean;
  /** Browser storage shared by all windows that name the same partition; it persists. Default: the parent's. */
  partition?: string;
  /** The IPC access of the page. Without it the page gets no bridge at all. */
  bridge?: Bridge;
}

/** What a page is granted. Only its main frame gets it, and only while it shows a page of the app. */
export interface Bridge {
  /** The page may use these channels, in both directions. */
  channels: readonly string[];
  /** Services by name (see `Channels.provide`), such as the file system. */
  services?: readonly string[];
  /**
   * Calls whose results are constant for the window's lifetime: they are injected into the page, which never waits for
   * them.
   */
  constants?: readonly PageQuestion[];
}

/**
 * A synchronous request on a channel, or a function of a service, that takes no arguments and returns synchronously.
 */
export type PageQuestion = { channel: string } | { service: string; name: string };

export type WindowEvents = {
  focus: [];
  blur: [];
  resize: [];
  maximize: [];
  unmaximize: [];
  /** The window was destroyed: only its id and its web contents' id can still be read. */
  closed: [];
};

export interface ShellWindow {
  readonly id: number;
  /** The storage partition that its page uses. */
  readonly partition: string;
  readonly webContents: WebContents;
  readonly on: Subscribe<WindowEvents>;
  isDestroyed(): boolean;
  /** Asks the window to close; its page may ask the user first. */
  close(): void;
  /** Closes the window without asking its page. */
  destroy(): void;
  show(): void;
  /** Shows the window without giving it the focus. */
  showInactive(): void;
  /** Takes the window off the screen, or out of the way where the system can't do more. */
  hide(): void;
  focus(): void;
  isFocused(): boolean;
  isVisible(): boolean;
  maximize(): void;
  unmaximize(): void;
  isMaximized(): boolean;
  minimize(): void;
  restore(): void;
  isMinimized(): boolean;
  setFullScreen(isFullScreen: boolean): void;
  isFullScreen(): boolean;
  setTitle(title: string): void;
  getTitle(): string;
  setBounds(bounds: Partial<Rectangle>): void;
  getBounds(): Rectangle;
  /** "#1b1c1f". */
  setBackgroundColor(color: string): void;
  getBackgroundColor(): string;
  /** Colours of the system's buttons where they are drawn over the page. */
  setTitleBarOverlay(colors: { color: string; symbolColor: string }): void;
  setMenuBarVisibility(isVisible: boolean): void;
  /** Takes the application menu away from this window, with its shortcuts. */
  removeMenu(): void;
  /** The window takes no input until the returned function is called. */
  block(): () => void;
  /** Embeds another page over the window's own. It stays until that one is left. */
  addView(content: ViewContent): ShellView;
}

/** A page of the app ("/panel/index.html"), or a game: the "file:" URL of its page. Screen readers read the title. */
export type ViewContent = { title: string } & ({ path: string; bridge: ViewBridge } | { gameUrl: string });

/**
 * What an embedded page finds as a global: `call(...)` sends the request, `listen(callback)` subscribes to the event. It
 * has no other access to the application.
 */
export interface ViewBridge {
  name: string;
  request: string;
  event: string;
}

export type ViewEvents = {
  'did-finish-load': [];
  /** Its process has ended, or it went to another page. It is destroyed. */
  failed: [reason: string];
};

/**
 * A page inside of a window, with a process and a storage of its own: whatever it does, the window's page goes on. It may
 * open no windows. The keys that are pressed there reach nothing else.
 */
export interface ShellView {
  readonly on: Subscribe<ViewEvents>;
  /** In the pixels of the window's page. It is hidden until then, and while it has no size. */
  setBounds(bounds: Rectangle): void;
  getBounds(): Rectangle;
  /** Gives it the keyboard, as soon as it has loaded. */
  focus(): void;
  /** Sends an event to the page. */
  send(channel: string, ...args: unknown[]): void;
  isDestroyed(): boolean;
  destroy(): void;
}

export type WebContentsEvents = {
  'did-finish-load': [];
  'did-fail-load': [error: string];
  /** The main frame or a subframe starts navigating. */
  'did-start-navigation': [navigation: { url: string; isMainFrame: boolean; isSameDocument: boolean }];
  /** The page itself wants to navigate its main frame to another document. */
  'will-navigate': [event: CancellableEvent, url: string];
  /** The window was asked to close, but its page prevented it. Listeners can ask the user. */
  'will-prevent-unload': [];
  /** A window that the page was allowed to open exists now. */
  'did-create-window': [window: ShellWindow, request: WindowOpenRequest];
  /** Levels: 0 verbose, 1 info, 2 warning, 3 error. */
  'console-message': [message: { level: number; text: string }];
  /** The user pressed a key inside a frame of the page, and the frame made no use of it. */
  'frame-key': [key: KeyPress];
  /** The page's process has ended: nothing can be shown in its window any more. */
  crashed: [];
  'devtools-opened': [];
  'devtools-closed': [];
  destroyed: [];
};

/** The members of a keyboard event that tell which shortcut was pressed. */
export interface KeyPress {
  keyCode: number;
  ctrlKey: boolean;
  metaKey: boolean;
  altKey: boolean;
  shiftKey: boolean;
}

export interface WindowOpenRequest {
  url: string;
  /** The target name that the page gave, or an empty string. */
  frameName: string;
  /** The features string that the page gave: "width=300,height=200". */
  features: string;
}

/** The page in a window. */
export interface WebContents {
  readonly id: number;
  readonly on: Subscribe<WebContentsEvents>;
  isDestroyed(): boolean;
  getURL(): string;
  /** Shows a URL: of the web, of the app's pages (`Protocol.getPageUrl`), or of a local file. */
  loadURL(url: string): Promise<void>;
  reload(): void;
  /** Sends an event to the page; nothing happens when it has no bridge or is gone. */
  send(channel: string, ...args: unknown[]): void;
  /** Runs a script in the page and returns its result as plain data. */
  executeJavaScript(code: string): Promise<unknown>;
  /** The process under which the system lists the page, with the processes that belong to it. */
  getProcessId(): Promise<number>;
  openDevTools(): void;
  /** Sets the handler for `window.open`. Without one, windows are refused. */
  setWindowOpenHandler(
    decide: (request: WindowOpenRequest) => { action: 'deny' } | { action: 'allow'; options?: WindowOptions },
  ): void;
}

export interface Windows {
  /** The window object is returned immediately; calls on it are queued until the system shows it. */
  create(options?: WindowOptions): ShellWindow;
  getAll(): ShellWindow[];
  getFocused(): ShellWindow | null;
}

// ------------------------------------------------------------------------------------------------- Channels

export interface ChannelEvent {
  /** The window's page. Of its frames, only embedded pages that were granted a channel can send messages. */
  readonly sender: WebContents;
  /** The page's window. What the main process keeps for a window is kept under its id. */
  readonly window: ShellWindow;
  /** The embedded page that sent the message, if it wasn't the window's own. */
  readonly view?: ShellView;
}

/** The handler of a channel. Its arguments are what the page sent, typed by the code that registers it. */
export type ChannelHandler = (event: ChannelEvent, ...args: never) => unknown;

/**
 * Named IPC channels between the main process and the pages that were granted them. Arguments are plain data: strings,
 * numbers, booleans, null, lists, records, `Uint8Array` and `Error`.
 */
export interface Channels {
  /** Handles requests. What the handler throws rejects the page's call. */
  handle(channel: string, handler: ChannelHandler): void;
  /** Handles synchronous requests: the page blocks until the response arrives. */
  handleSync(channel: string, handler: ChannelHandler): void;
  /** Listens to messages; returns an unsubscribe function. */
  on(channel: string, listener: ChannelHandler): () => void;
  /** Offers a record of functions to pages that were granted it; they may call them synchronously. */
  provide(service: string, functions: PageService): void;
}

export type PageService = Record<string, ChannelHandler>;

/** What a page that was granted a bridge finds as the global `desktopShell`. */
export interface PageBridge {
  /** Sends a request and waits for its response. */
  invoke(channel: string, ...args: unknown[]): Promise<unknown>;
  /** Sends a request and blocks until the response arrives. */
  sendSync(channel: string, ...args: unknown[]): unknown;
  send(channel: string, ...args: unknown[]): void;
  /** Listens to an event; returns an unsubscribe function. */
  on(channel: string, listener: (...args: unknown[]) => void): () => void;
  /** Ends every subscription of an event. */
  removeAllListeners(channel: string): void;
  /**
   * The services that the page was granted. Their functions block the page; the same functions under `promises` don't.
   */
  readonly services: Record<string, Record<string, unknown>>;
  /** The URL under which this page can show a local file, as an image, a sound or a text. */
  getFileUrl(path: string): string;
}

// ------------------------------------------------------------------------------------------- Menu and dialogs

export interface MenuItem {
  label?: string;
  /** A standard action that the shell performs by itself: "copy", "quit", "toggledevtools"... */
  role?: string;
  type?: 'normal' | 'separator' | 'submenu' | 'checkbox' | 'radio';
  /** "CmdOrCtrl+Shift+S". */
  accelerator?: string;
  enabled?: boolean;
  visible?: boolean;
  checked?: boolean;
  submenu?: MenuItem[];
  click?: () => void;
}

export interface Menu {
  /** The menu of the whole application. Where the system shows no menu bar its shortcuts work all the same. */
  setApplicationMenu(menu: MenuItem[] | null): void;
}

export interface MessageBoxOptions {
  type?: 'none' | 'info' | 'warning' | 'error' | 'question';
  title?: string;
  message: string;
  detail?: string;
  /** "OK" by default. */
  buttons?: string[];
  defaultId?: number;
  /** The answer when the box is closed without a choice. */
  cancelId?: number;
}

export interface FileFilter {
  name: string;
  /** Without the dot; "*" for all files. */
  extensions: string[];
}

export interface OpenDialogOptions {
  title?: string;
  message?: string;
  /** The folder or file to start from. */
  defaultPath?: string;
  buttonLabel?: string;
  filters?: FileFilter[];
  /** Files by default; "openDirectory" chooses folders. */
  properties?: ('openFile' | 'openDirectory' | 'multiSelections' | 'createDirectory' | 'showHiddenFiles')[];
}

export interface SaveDialogOptions {
  title?: string;
  message?: string;
  defaultPath?: string;
  buttonLabel?: string;
  filters?: FileFilter[];
  properties?: ('createDirectory' | 'showOverwriteConfirmation' | 'showHiddenFiles')[];
}

/** Dialogs of the system. The parent window takes no input while one is open. */
export interface Dialogs {
  /** The number of the chosen button. */
  showMessageBox(parent: ShellWindow | null, options: MessageBoxOptions): Promise<number>;
  /** The chosen paths; an empty list when cancelled. */
  showOpenDialog(parent: ShellWindow | null, options: OpenDialogOptions): Promise<string[]>;
  /** The chosen path, or null when cancelled. */
  showSaveDialog(parent: ShellWindow | null, options: SaveDialogOptions): Promise<string | null>;
}

// ----------------------------------------------------------------------------------------- Pages and the system

/** Serves what windows show: the app's own pages, scripts and games. */
export interface Protocol {
  /** The folder of the app's pages. */
  servePages(folder: string): void;
  /** The URL under which a page of the app is shown: "/index.html". */
  getPageUrl(path: string): string;
  /**
   * The URL at which the game in a folder is played. The game reaches no file outside, and finds only what games of the
   * same owner have saved. Those with different numbers share no process, so they can't freeze each other.
   */
  getGameUrl(folder: string, owner?: string, processNumber?: number): string;
  /** Handles requests to a scheme of the app's own: the handler gets what follows "scheme://". */
  handle(scheme: string, handler: (rest: string, request: SchemeRequest) => Promise<Response>): void;
  isHandled(scheme: string): boolean;
  /** How a page writes a URL of such a scheme. */
  getSchemeUrl(scheme: string, rest: string): string;
}

export interface SchemeRequest {
  method: string;
  referrer: string;
}

export interface Cookie {
  name: string;
  value: string;
  domain: string;
  secure: boolean;
}

export interface Session {
  /** The cookies that pages of a storage partition would send to this URL. */
  getCookies(url: string, partition: string): Promise<Cookie[]>;
}

export interface Clipboard {
  readText(): Promise<string>;
  writeText(text: string): Promise<void>;
}

export interface System {
  /** Opens a URL with whatever program the system has for it. */
  openExternal(url: string): Promise<void>;
  /** Opens a file or folder with its default program. Returns an error message, or an empty string. */
  openPath(path: string): Promise<string>;
  /** Shows a file in the system's file manager. */
  showItemInFolder(path: string): Promise<void>;
}

/** Encrypts small secrets with a key that the system keeps for this user and application. */
export interface SecretStorage {
  /** False where the system keeps no such keys: nothing can be encrypted. */
  isAvailable(): boolean;
  encrypt(text: string): Uint8Array;
  /** Fails when the key has changed, or the bytes have. */
  decrypt(bytes: Uint8Array): string;
}

export interface Screen {
  /** The work area: the primary display without task bars and docks. */
  getWorkArea(): Promise<Rectangle>;
  /** The PCI vendor ids of all GPUs: Intel is 0x8086. */
  getGraphicsCardVendors(): Promise<number[]>;
}

/** All of it. */
export interface DesktopShell {
  /** As Node.js names it: "linux", "darwin", "win32". */
  readonly platform: string;
  /** True where no window can reach a screen. */
  readonly isHeadless: boolean;
  readonly app: Application;
  readonly windows: Windows;
  readonly channels: Channels;
  readonly menu: Menu;
  readonly dialog: Dialogs;
  readonly clipboard: Clipboard;
  readonly protocol: Protocol;
  readonly session: Session;
  readonly system: System;
  readonly screen: Screen;
  readonly secrets: SecretStorage;
}

export interface ShellOptions {
  /** The application's name, after which its folder of user data is named. */
  name: string;
  /** The image file that windows have as their icon, unless their page names another. */
  icon?: string;
  /** The folder with the scripts that the build made for the shell. */
  scripts: string;
  /** What starts this app again. */
  launchCommand: string[];
  /** The base URL of the development server, when the app runs from its sources. */
  developmentServer?: string;
  reportError: (message: string, error?: unknown) => void;
  /** The rest defaults to this computer's values. */
  browser?: string;
  platform?: string;
  isHeadless?: boolean;
  /** Who answers dialogs: the user, in the system's choosers or only in windows of the shell, or nobody. */
  dialogs?: 'system' | 'windows' | 'nobody';
  endProcess?: (exitCode: number) => void;
}

export const openDesktopShell = async (options: ShellOptions): Promise<DesktopShell> =>
  (await import('./chromium/ChromiumShell')).openChromiumShell(options);
