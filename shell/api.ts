/**
 * The desktop shell: windows, menus, dialogs and what else a desktop application needs of its system, in the
 * shape that desktop applications are used to. Everything above it knows only this file, so that another host
 * can be put under it.
 */

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Subscribes to an event; the answer ends the subscription. */
export type Subscribe<Events extends Record<string, unknown[]>> = <Name extends keyof Events>(
  event: Name,
  listener: (...args: Events[Name]) => void,
) => () => void;

/** Keeps and calls the listeners of whoever has events. */
export { Emitter } from './Emitter';

/** An event whose default action a listener may cancel. */
export interface CancellableEvent {
  preventDefault(): void;
}

// ---------------------------------------------------------------------------------------------- Application

export type ApplicationEvents = {
  /** Another start of the program found this one running. */
  'second-instance': [launch: { commandLine: string[]; workingDirectory: string; data: unknown }];
  /** The system asks for an address of the program's own scheme to be opened (macOS). */
  'open-url': [event: CancellableEvent, url: string];
  /** The program is about to end: who starts it again from now on gets a process of its own. */
  'window-all-closed': [];
  /** A window of the program gained the focus, whatever kind it is. */
  'window-focus': [window: ShellWindow];
  'window-blur': [window: ShellWindow];
  /** The process is about to end: last chance for short, synchronous work. */
  quit: [exitCode: number];
};

/** A folder of the person, or of the program (`userData`: where it keeps its own files). */
export type FolderName = 'userData' | 'temp' | 'home' | 'documents' | 'downloads' | 'desktop';

export interface Application {
  /** The name that the person sees; the folder `userData` is named after it. */
  readonly name: string;
  /** False while the program runs against the development server. */
  readonly isPackaged: boolean;
  readonly on: Subscribe<ApplicationEvents>;
  getPath(folder: FolderName): string;
  /** The command that starts this program again: executable, then arguments. */
  getLaunchCommand(): string[];
  /** True when this process is now the only one; else the data went to the running one ("second-instance"). */
  requestSingleInstanceLock(data: unknown): Promise<boolean>;
  /** Makes the program the system's handler of addresses that begin with this scheme. */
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
  /** 800 by 600 unless told. */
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
  /** What the page may ask of the main process. Without it the page gets no bridge at all. */
  bridge?: Bridge;
}

/** What a page is granted. Only its main frame gets it, and only while it shows a page of the program. */
export interface Bridge {
  /** The page may use these channels, in both directions. */
  channels: readonly string[];
  /** Services by name (see `Channels.provide`), such as the file system. */
  services?: readonly string[];
  /** What stays the same as long as the window lives: the page begins with the answers, and never waits for them. */
  constants?: readonly PageQuestion[];
}

/** A synchronous request on a channel, or a function of a service, that takes no arguments and answers at once. */
export type PageQuestion = { channel: string } | { service: string; name: string };

export type WindowEvents = {
  focus: [];
  blur: [];
  resize: [];
  maximize: [];
  unmaximize: [];
  /** The window is gone: its id and its web contents' id still answer, nothing else does. */
  closed: [];
};

export interface ShellWindow {
  readonly id: number;
  /** The storage partition that its page uses. */
  readonly partition: string;
  readonly webContents: WebContents;
  readonly on: Subscribe<WindowEvents>;
  isDestroyed(): boolean;
  /** Asks the window to close; its page may ask the person first. */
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
}

export type WebContentsEvents = {
  'did-finish-load': [];
  'did-fail-load': [error: string];
  /** The main frame or a frame in it starts to show another address. */
  'did-start-navigation': [navigation: { url: string; isMainFrame: boolean; isSameDocument: boolean }];
  /** The page itself wants its main frame to leave for another document. */
  'will-navigate': [event: CancellableEvent, url: string];
  /** The window was asked to close, but its page wants to stay, and does. Whoever listens can ask the person. */
  'will-prevent-unload': [];
  /** A window that the page was allowed to open exists now. */
  'did-create-window': [window: ShellWindow, request: WindowOpenRequest];
  /** Levels: 0 verbose, 1 info, 2 warning, 3 error. */
  'console-message': [message: { level: number; text: string }];
  'devtools-opened': [];
  'devtools-closed': [];
  destroyed: [];
};

export interface WindowOpenRequest {
  url: string;
  /** The target name that the page gave, or an empty text. */
  frameName: string;
  /** The features text that the page gave: "width=300,height=200". */
  features: string;
}

/** The page in a window. */
export interface WebContents {
  readonly id: number;
  readonly on: Subscribe<WebContentsEvents>;
  isDestroyed(): boolean;
  getURL(): string;
  /** Shows an address: of the web, of the program's pages (`Protocol.getPageUrl`), or of a local file. */
  loadURL(url: string): Promise<void>;
  reload(): void;
  /** Sends an event to the page; nothing happens when it has no bridge or is gone. */
  send(channel: string, ...args: unknown[]): void;
  /** Runs a script in the page and gives its result as plain data. */
  executeJavaScript(code: string): Promise<unknown>;
  /** The process under which the system lists the page, with the processes that belong to it. */
  getProcessId(): Promise<number>;
  openDevTools(): void;
  /** Decides about windows that the page wants to open. Without a decision they are refused. */
  setWindowOpenHandler(
    decide: (request: WindowOpenRequest) => { action: 'deny' } | { action: 'allow'; options?: WindowOptions },
  ): void;
}

export interface Windows {
  /** The window is there at once; what is asked of it happens as soon as the system shows it. */
  create(options?: WindowOptions): ShellWindow;
  getAll(): ShellWindow[];
  fromId(id: number): ShellWindow | null;
  fromWebContents(contents: WebContents): ShellWindow | null;
  getFocused(): ShellWindow | null;
}

// ------------------------------------------------------------------------------------------------- Channels

export interface ChannelEvent {
  /** The page that sent the message: only main frames that were granted the channel can. */
  readonly sender: WebContents;
  /** The page's window. What the main process keeps for a window is kept under its id. */
  readonly window: ShellWindow;
}

/** What answers a page. Its arguments are what the page sent: whoever registers it says which. */
export type ChannelHandler = (event: ChannelEvent, ...args: never) => unknown;

/**
 * Named channels between the main process and the pages that were granted them. Arguments are plain data:
 * texts, numbers, booleans, null, lists, records, `Uint8Array` and `Error`.
 */
export interface Channels {
  /** Answers requests. What the handler throws rejects the page's call. */
  handle(channel: string, handler: ChannelHandler): void;
  /** Answers synchronous requests: the page stands still until the answer is there. */
  handleSync(channel: string, handler: ChannelHandler): void;
  /** Listens to messages; the answer ends the subscription. */
  on(channel: string, listener: ChannelHandler): () => void;
  /** Offers a record of functions to pages that were granted it; they may call them synchronously. */
  provide(service: string, functions: PageService): void;
}

export type PageService = Record<string, ChannelHandler>;

/** What a page that was granted a bridge finds as the global `desktopShell`. */
export interface PageBridge {
  /** Sends a request and waits for its answer. */
  invoke(channel: string, ...args: unknown[]): Promise<unknown>;
  /** Sends a request and stands still until the answer is there. */
  sendSync(channel: string, ...args: unknown[]): unknown;
  send(channel: string, ...args: unknown[]): void;
  /** Listens to an event; the answer ends the subscription. */
  on(channel: string, listener: (...args: unknown[]) => void): () => void;
  /** Ends every subscription of an event. */
  removeAllListeners(channel: string): void;
  /**
   * The services that the page was granted. It stands still while a function runs; the same functions under
   * `promises` don't stop it.
   */
  readonly services: Record<string, Record<string, unknown>>;
  /** The address under which this page can show a local file, as a picture, a sound or a text. */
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
  getApplicationMenu(): MenuItem[] | null;
}

export interface MessageBoxOptions {
  type?: 'none' | 'info' | 'warning' | 'error' | 'question';
  title?: string;
  message: string;
  detail?: string;
  /** "OK" unless told. */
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
  /** Files unless told: "openDirectory" chooses folders. */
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

/** Serves what windows show: the program's own pages, scripts and games. */
export interface Protocol {
  /** Where the program's pages lie. */
  servePages(folder: string): void;
  /** The address under which a page of the program is shown: "/index.html". */
  getPageUrl(path: string): string;
  /** The address at which the game in a folder is played. The game reaches no file outside. */
  getGameUrl(folder: string): string;
  /** Answers what pages ask of a scheme of the program's own: the handler gets what follows "scheme://". */
  handle(scheme: string, handler: (rest: string, request: SchemeRequest) => Promise<Response>): void;
  isHandled(scheme: string): boolean;
  /** How a page writes an address of such a scheme. */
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
  /** The cookies that the default partition would send to this address. */
  getCookies(url: string): Promise<Cookie[]>;
}

export interface Clipboard {
  readText(): Promise<string>;
  writeText(text: string): Promise<void>;
}

export interface System {
  /** Opens an address with whatever program the system has for it. */
  openExternal(url: string): Promise<void>;
  /** Opens a file or folder with its usual program. Gives an error text, or an empty one. */
  openPath(path: string): Promise<string>;
  /** Shows a file in the system's file manager. */
  showItemInFolder(path: string): Promise<void>;
}

export interface Screen {
  /** The primary display less task bars and docks. */
  getWorkArea(): Promise<Rectangle>;
  /** The makers of all graphics cards, by their PCI numbers: Intel is 0x8086. */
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
}

export interface ShellOptions {
  /** The application's name, after which its folder of user data is named. */
  name: string;
  /** The picture file that windows have as their icon, unless their page names another. */
  icon?: string;
  /** The folder with the scripts that the build made for the shell. */
  scripts: string;
  /** What starts this program again. */
  launchCommand: string[];
  /** The base address of the development server, when the program runs from its sources. */
  developmentServer?: string;
  reportError: (message: string, error?: unknown) => void;
  /** The rest is as this computer has it, unless told. */
  browser?: string;
  platform?: string;
  isHeadless?: boolean;
  /** Who answers dialogs: the person, in the system's choosers or only in windows of the shell, or nobody. */
  dialogs?: 'system' | 'windows' | 'nobody';
  endProcess?: (exitCode: number) => void;
}

export const openDesktopShell = async (options: ShellOptions): Promise<DesktopShell> =>
  (await import('./chromium/ChromiumShell')).openChromiumShell(options);
