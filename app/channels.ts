/**
 * Every IPC channel between the main process and its pages, as one table that types both ends. The page's end is
 * `editor/foundation/desktopBridge.ts`, the main process's end `mainChannels.ts`.
 */
import type {
  KeyPress,
  MenuItem,
  MessageBoxOptions,
  OpenDialogOptions,
  Rectangle,
  SaveDialogOptions,
  WindowOptions,
} from '@shell/api';

export type { FileFilter, OpenDialogOptions } from '@shell/api';

/**
 * - request: the page awaits the reply; an exception in the handler rejects it
 * - sync request: the page blocks until the reply arrives
 * - message: from the page, without a reply; an event may answer it later
 * - event: to a page, without a reply
 */
export type ChannelKind = 'request' | 'sync request' | 'message' | 'event';

/** Which pages may use a channel. */
export type PageKind = 'editor' | 'external editor' | 'creator panel';

export interface Channel<Kind extends ChannelKind, Arguments extends unknown[], Reply = void> {
  kind: Kind;
  pages: readonly PageKind[];
  /** Only there for the types. */
  types?: { arguments: Arguments; reply: Reply };
}

const channel =
  <Kind extends ChannelKind>(kind: Kind) =>
  <Arguments extends unknown[] = [], Reply = void>(
    ...pages: PageKind[]
  ): Channel<Kind, Arguments, Reply> => ({ kind, pages: pages.length > 0 ? pages : ['editor'] });

const request = channel('request');
const syncRequest = channel('sync request');
const message = channel('message');
const event = channel('event');

export const channels = {
  // Start-up and deep links
  /** The starter templates server's base URL, with a final "/"; null when there is none. */
  'bundled-templates-base-url': syncRequest<[], string | null>(),
  /** Marks the page ready for deep links and returns the template slug that waits for it. */
  'deep-link-renderer-ready': request<[], string | null>(),
  'deep-link-open-template': event<[templateSlug: string]>(),

  // Command line and MCP
  /** The command of the window has ended, or failed to start. */
  'app-exit': message<[exitCode: number]>(),
  /** The standard output of the process that was started for the command. */
  'cli-write-stdout': request<[text: string]>(),
  /** The whole standard input, read once per process. */
  'cli-read-stdin': request<[], string>(),
  'set-window-project-path': message<[fileIdentifier: string | null]>(),
  'run-cli-command': event<[CliCommand]>(),
  'install-cli-in-path': request<[], { status: 'success' | 'error'; message: string }>(),
  'mcp-ready': message(),
  'mcp-message': event<[line: string]>(),
  'mcp-send': message<[text: string]>(),
  'mcp-live-server-get-status': request<[], LiveMcpServerStatus>(),
  'mcp-live-server-set-enabled': request<[isEnabled: boolean], LiveMcpServerStatus>(),
  'mcp-live-server-reset-token': request<[], LiveMcpServerStatus>(),
  'mcp-live-message': event<[{ sessionId: string; line: string }]>(),
  'mcp-live-send': message<[{ sessionId: string; text: string }]>(),
  'mcp-live-session-closed': event<[{ sessionId: string }]>(),

  // Application menu and window
  'set-main-menu': message<[template: MenuItemTemplate[]]>(),
  'update-status': event<[UpdateStatus]>(),
  'titlebar-set-overlay-options':
    request<[overlayOptions: { color: string; symbolColor: string }, popOutName?: string]>(),
  'window-maximize-toggle': request(),
  /** The user wants to close the window and keep the changes. It stays open when the page can't save them. */
  'save-and-close': event('editor', 'external editor'),
  /** A window of the application, of whatever kind, gained or lost the focus. */
  'application-window-focus': event<[FocusedWindow]>(),
  'application-window-blur': event<[FocusedWindow]>(),

  // Events that items of the application menu send
  'main-menu-open': event(),
  'main-menu-open-recent': event<[recentFile: unknown]>(),
  'main-menu-save': event(),
  'main-menu-save-as': event(),
  'main-menu-show-version-history': event(),
  'main-menu-close': event(),
  'main-menu-close-app': event(),
  'main-menu-export': event(),
  'main-menu-invite-collaborators': event(),
  'main-menu-create-project': event(),
  'main-menu-open-project-manager': event(),
  'main-menu-open-home-page': event(),
  'main-menu-open-debugger': event(),
  'main-menu-open-global-search': event(),
  'main-menu-open-about': event(),
  'main-menu-open-preferences': event(),
  'main-menu-open-language': event(),
  'main-menu-open-profile': event(),
  'main-menu-open-ask-ai': event(),
  'main-menu-select-all': event(),

  /** The user pressed a key inside a frame of the page, which made no use of it. */
  'key-pressed-in-frame': event<[KeyPress]>(),

  // Previews
  /** Opens the windows of the next 'preview-open', whose game is still being written. */
  'preview-prepare': message<[PreviewWindows]>(),
  /** Closes them again: there is no game. */
  'preview-cancel': message(),
  'preview-open': request<[PreviewRequest]>(),
  'preview-close': request<[{ windowId: number }]>(),
  /** By default, closes those of other editor windows, too. */
  'preview-close-all': request<[options?: { ofThisWindow?: boolean }]>(),
  'preview-window-closed': event(),

  // Preview folder server and local network
  'serve-folder': message<[{ root: string; useHttps?: boolean }]>(),
  'serve-folder-done': event<[error: Error | null, serverParameters?: FolderServerParameters]>(),
  'stop-server': message(),
  'stop-server-done': event<[error?: Error]>(),
  'get-local-network-ip': message(),
  'local-network-ip': event<[address: string | null]>(),

  // Debugger
  'debugger-start-server': message<[ignored?: unknown]>(),
  'debugger-start-server-done': event<[{ address: DebuggerServerAddress }]>(),
  'debugger-error-received': event<[Error]>(),
  'debugger-connection-opened': event<[{ id: string }]>(),
  'debugger-connection-closed': event<[{ id: string }]>(),
  'debugger-connection-errored': event<[{ id: string; errorMessage: string }]>(),
  'debugger-message-received': event<[{ id: string; message: string }]>(),
  'debugger-send-message': message<[{ id: string; message: string }]>(),
  'debugger-send-message-done': event<[error?: string]>(),
  'debugger-close-all-connections': message(),

  // External editors
  'tessel-load': request<[ExternalEditorInput], ExternalEditorOutput | null>(),
  'chirp-load': request<[ExternalEditorInput], ExternalEditorOutput | null>(),
  'parley-load': request<[ExternalEditorInput], ExternalEditorOutput | null>(),
  'external-editor-ready': message('external editor'),
  'open-external-editor-input': event<[ExternalEditorInput]>('external editor'),
  'save-external-editor-output': message<[ExternalEditorOutput]>('external editor'),

  // Files
  'local-file-upload': message<[path: string, { signedUrl: string; contentType: string }]>(),
  'local-file-upload-progress': event<[bytesRead: number, size: number]>(),
  'local-file-upload-done': event<[error: Error | null]>(),
  'local-file-download': request<[url: string, outputPath: string, isOwnServer: boolean], true>(),
  'local-file-save-from-arraybuffer': request<[bytes: Uint8Array, outputPath: string]>(),
  /** Zips the content of a folder; returns the size of the archive in bytes. */
  'local-folder-archive': request<[folder: string, outputPath: string], number>(),
  'local-filesystem-watcher-setup': request<[folder: string, optionsJson: string], string>(),
  'local-filesystem-watcher-disable': request<[subscriptionId: string]>(),
  'project-file-changed': event<[path: string]>(),
  'setup-local-vnrt-development-watcher': message(),
  'close-local-vnrt-development-watcher': message(),
  'local-vnrt-development-watcher-runtime-updated': event<[null]>(),

  // Updates
  'updates-check-and-download': message<[{ explicit: boolean }]>(),
  'updates-check': message<[{ explicit: boolean }]>(),
  'updates-install-and-quit': message(),
  'kelvaro-release-check': message(),
  'kelvaro-release-install': message(),
  'kelvaro-release': event<[{ version?: string; busy: boolean; percent: number }]>(),

  // Project scripts and chat presence
  'run-npm-script': message<[{ projectPath: string; npmScript: string; keepTerminalOpen: boolean }]>(),
  'update-discord-rich-presence': message<[ChatPresence]>(),

  // The user's own AI provider, for the assistant's chat
  'ai-provider-get-state': request<[], AiProviderState>(),
  /** Sent to all windows, when a provider was connected or forgotten. */
  'ai-provider-state': event<[AiProviderState]>(),
  /** Asks the provider for the next message of a chat. A refusal is an answer, too: the chat can be tried again. */
  'ai-provider-complete': request<[requestId: string, ChatCompletionRequest], ChatCompletion>(),
  'ai-provider-cancel': message<[requestId: string]>(),
  /** Whether this window may add to a chat: not while another one is at work there. It may until it releases the chat. */
  'ai-chat-claim': request<[chatId: string], boolean>(),
  'ai-chat-release': message<[chatId: string]>(),

  /** Whether the open project may run without a question: sent at first, and whenever it changes. */
  'project-trust': message<[isTrusted: boolean]>(),

  // AI creator panel
  /** Shows or hides the panel. */
  'ai-create-game': request(),
  'kelvaro-design': request<[action: string, data?: unknown], unknown>('creator panel'),
  'kelvaro-progress': event<[unknown]>('creator panel'),
  /** With the request whose answer the panel has. */
  'kelvaro-chat-request': event<[requestId: string, knownId: string | null]>(),
  /** Null while a dialog has changes that may still be canceled. */
  'kelvaro-chat-snapshot': request<[requestId: string, ProjectSnapshot | null]>(),
  'kelvaro-chat-theme': message<[PanelTheme]>(),
  /** The editor has opened or closed a project. */
  'kelvaro-chat-project': message(),
  'kelvaro-chat-width': event<[pixels: number]>(),
  'kelvaro-chat-play': event(),
  /** What the user has written to the panel, and only the assistant can do. */
  'kelvaro-chat-wish': event<[text: string]>(),
  'kelvaro-chat-open': event<[projectPath: string, kind: OpenedByPanel]>(),
};

export type EditorIpcChannels = typeof channels;

export type ChannelsOfKind<Kind extends ChannelKind> = {
  [Name in keyof EditorIpcChannels]: EditorIpcChannels[Name]['kind'] extends Kind ? Name : never;
}[keyof EditorIpcChannels];

type Types<Name extends keyof EditorIpcChannels> = NonNullable<EditorIpcChannels[Name]['types']>;
export type ChannelArguments<Name extends keyof EditorIpcChannels> = Types<Name>['arguments'];
export type ChannelReply<Name extends keyof EditorIpcChannels> = Types<Name>['reply'];

// ------------------------------------------------------------------------------------- Services of the bridge

/** Records of functions that the editor page calls directly, synchronously or not. Only editor windows get them. */
export interface PageServices {
  fs: FileService;
  window: WindowService;
  dialog: DialogService;
  clipboard: ClipboardService;
  system: SystemService;
}

/** Failures are errors with the `code` of Node.js ("ENOENT"). Paths are absolute. */
export interface FileService {
  readText(path: string): string;
  readBytes(path: string): Uint8Array;
  /** At most `length` bytes from the start of a regular file. */
  readFirstBytes(path: string, length: number): Uint8Array;
  /** Atomic: writes a temporary file, then renames it. Its folder must exist. */
  write(path: string, content: string | Uint8Array): void;
  append(path: string, content: string | Uint8Array): void;
  exists(path: string): boolean;
  /** Returns the paths that don't exist. Batched: thousands cost one call. */
  findMissing(paths: string[]): string[];
  stat(path: string): FileStats;
  readFolder(path: string): FolderEntry[];
  /** Creates the folder and its parents; nothing happens when it exists. */
  makeFolder(path: string): void;
  /** Removes a file or a folder, recursively; nothing happens if it doesn't exist. */
  remove(path: string): void;
  copy(source: string, destination: string): void;
  /** Copies files without replacing different ones, and returns the destination of each, or why it wasn't copied. */
  copyBesideOthers(
    copies: { source: string; destination: string; companions: string[] }[],
  ): (string | Error)[];
  rename(source: string, destination: string): void;
  /** All files below a folder whose name ends with one of the extensions (any case), as absolute paths. */
  findFiles(folder: string, extensions: string[]): string[];
  /** Prefetches what a batch of file operations needs, in one request. */
  survey(request: { folders: string[]; texts: string[] }): FileSurvey;
  /** Runs a batch of operations in order: hundreds cost one call. */
  apply(operations: FileOperation[]): FileOperationFailure[];
  /** Changes files atomically: all of them, or none if something fails or the process is killed. */
  replaceTogether(mainFile: string, change: FilesChange<Uint8Array | Blob>): void;
  /** Fails with the underlying reason if the file can't be written. Creates its folder. */
  assertReplaceable(path: string): void;
  /**
   * To be called before the files are read again: ends a change that was cut short. Without a choice, it returns the
   * files that have changed since, if there are any, and leaves all as it is.
   */
  finishReplacing(mainFile: string, choice?: NewerFilesChoice): string[];
  /** Whether a file is the main file of a project or, by its real path, a JSON file in one of its split folders. */
  isFileOfProject(mainFile: string, path: string): boolean;
  /** Whether a path, which need not exist, is still inside of the folder once links are resolved. */
  isReallyInside(folder: string, path: string): boolean;
  /** For each path: its real path when it is a regular file outside of the folder, else null. */
  findFilesOutside(folder: string | null, paths: string[]): (string | null)[];
  /** To be called before an export writes into a folder. It returns what forbids that. */
  claimForExport(claim: ExportClaim): ExportObstacles;
  /** A fingerprint that changes as soon as one of the files was changed, added or removed. */
  getVersion(paths: string[]): string;
  /** Changes only with their contents, which it has to read. The folder of the first one may be moved. */
  getDigest(paths: string[]): string;
}

export interface ExportClaim {
  folder: string;
  /** The files that will be written, as absolute paths. */
  files: string[];
  /** Those of the project's resources, which can be what an earlier export has written. */
  usedFiles: string[];
  /** The folder or one above it: only what is below can hold the links of a stranger. */
  trustedFolder: string;
  /** The user agreed to lose files that no export has written. */
  mayReplaceOthers: boolean;
}

/** Absolute paths. */
export interface ExportObstacles {
  links: string[];
  /** Files that no export has written. */
  others: string[];
}

/** What becomes of files that changed after a save was cut short. */
export type NewerFilesChoice = 'keep' | 'replace';

/** Files of the project of a main file. What pages send as blobs arrives as bytes. */
export interface FilesChange<Bytes = Uint8Array> {
  files: { path: string; content: string | Bytes }[];
  removed: string[];
  /**
   * If the main file is a link, the file that it leads to is written. Only for one that the user has opened or chosen:
   * projects from elsewhere can bring links to any file along.
   */
  followsLink?: boolean;
}

export interface FileStats {
  isFile: boolean;
  isDirectory: boolean;
  size: number;
  /** Milliseconds since the epoch. */
  modified: number;
  /** The same wherever it is moved on its disk, and never that of another one. Null where the system can't tell. */
  identity: string | null;
}

export interface FolderEntry {
  name: string;
  isFile: boolean;
  isDirectory: boolean;
}

export interface FileSurvey {
  /** Every file below the folders, by its path, and the folders themselves; a missing folder is absent. */
  files: { path: string; size: number; modified: number }[];
  folders: string[];
  /** The texts that could be read, by path. */
  texts: Record<string, string>;
}

export type FileOperation =
  | { type: 'write'; path: string; content: string | Uint8Array }
  /** The file stays as this window has written it last. Fails if it is no longer like that. */
  | { type: 'keep'; path: string }
  | { type: 'copy'; source: string; destination: string }
  | { type: 'makeFolder' | 'clearFolder' | 'remove'; path: string };

export interface FileOperationFailure {
  /** The operation's index in the batch. */
  index: number;
  error: Error;
}

/** The page's own window. */
export interface WindowService {
  getId(): number;
  setTitle(title: string): void;
  setBounds(bounds: Rectangle): void;
  getBounds(): Rectangle;
  show(): void;
  showInactive(): void;
  hide(): void;
  isFocused(): boolean;
  isFullScreen(): boolean;
  close(): void;
  openDevTools(): void;
}

/** Dialogs of the system, on the page's window. */
export interface DialogService {
  /** The number of the chosen button. */
  showMessageBox(options: MessageBoxOptions): number;
  /** The chosen paths; an empty list when cancelled. */
  showOpenDialog(options: OpenDialogOptions): string[];
  showSaveDialog(options: SaveDialogOptions): string | null;
}

export interface ClipboardService {
  readText(): string;
  writeText(text: string): void;
}

export interface SystemService {
  /** Constant for the lifetime of the page. */
  getInfo(): SystemInfo;
  /** The arguments record of the command line, as the main process publishes it now. */
  getArguments(): AppArguments;
  openExternal(url: string): void;
  /** The PCI vendor ids of all GPUs: Intel is 0x8086. */
  getGraphicsCardVendors(): number[];
  /** Opens a file with its default program. Returns an error message, or an empty string. */
  openPath(path: string): string;
  showItemInFolder(path: string): void;
  /** The URL at which a game in this folder is played, in a frame of the page or in a preview. */
  getGameUrl(folder: string, owner?: string, processNumber?: number): string;
  /**
   * An existing folder of this window's own, in the system's temporary folder. No other user can read it or know its
   * path, which starts with the name.
   */
  claimTemporaryFolder(name: string): string;
  quit(): void;
}

export interface SystemInfo {
  /** As Node.js names them: "linux", "x64". */
  platform: string;
  architecture: string;
  systemVersion: string;
  /** False while the app runs against the development server. */
  isPackaged: boolean;
  workingFolder: string;
  /** The folder of the app's own files. */
  applicationFolder: string;
  executablePath: string;
  temporaryFolder: string;
  homeFolder: string;
  documentsFolder: string;
  downloadsFolder: string;
  userDataFolder: string;
  /** The user's uid, as a string; empty on systems without one. */
  userId: string;
  /** Servers on this computer with which this run works, by their environment variables; else empty. */
  servicesUrl: string;
  platformUrl: string;
}

// -------------------------------------------------------------------------------------------------- Payloads

/** Flags of the command line, and under `_` its positional values: the first is the project file. */
export interface AppArguments {
  _: string[];
  'dev-tools': boolean;
  'disable-update-check': boolean;
  'keep-open': boolean;
  /** Null when absent, so that the project's settings decide. */
  'block-on-diagnostic-errors': boolean | null;
  json: boolean;
  'dry-run': boolean;
  'read-only': boolean;
  mcp: boolean;
  show: boolean;
  'run-command'?: string;
  'cmd-args'?: string | string[];
  'results-path'?: string;
  'generation-api-url'?: string;
  'timeout-ms'?: number;
  'loading-timeout-ms'?: number;
  /** The starter template with which the window starts. */
  'create-from-example'?: string;
  /** The window doesn't reopen the last project: that may be what ended the one before. */
  'start-empty'?: boolean;
}

export interface CliCommand {
  commandName: string;
  commandArgs?: string[];
  /** The normalized path of the project file. */
  fileIdentifier: string;
  commandOptions: Partial<Pick<AppArguments, 'json' | 'dry-run' | 'read-only' | 'results-path'>>;
}

export interface LiveMcpServerStatus {
  enabled: boolean;
  port: number | null;
  url: string | null;
  token: string;
  error: string | null;
}

/** An item of the application menu as plain data: its click action is a name, not a callback. */
export interface MenuItemTemplate extends Omit<MenuItem, 'click' | 'submenu'> {
  submenu?: MenuItemTemplate[];
  onClickSendEvent?: ChannelsOfKind<'event'>;
  eventArgs?: unknown;
  onClickOpenLink?: string;
}

export interface UpdateStatus {
  message: string;
  status:
    | 'checking-for-update'
    | 'update-available'
    | 'update-not-available'
    | 'error'
    | 'download-progress'
    | 'update-downloaded';
  info?: unknown;
  err?: Error;
  bytesPerSecond?: number;
  percent?: number;
  transferred?: number;
  total?: number;
}

export interface FocusedWindow {
  windowId: number;
  /** Not a preview, or another small window. */
  isEditor: boolean;
}

export interface PreviewWindows {
  previewBrowserWindowOptions: Pick<
    WindowOptions,
    'width' | 'height' | 'useContentSize' | 'title' | 'backgroundColor'
  >;
  alwaysOnTop: boolean;
  /** The menu bar's visibility: true shows it. */
  hideMenuBar: boolean;
  /** 1 to 4. */
  numberOfWindows: number;
  captureOptions?: unknown;
}

export interface PreviewRequest extends PreviewWindows {
  /** "file://", the export folder and "/index.html". */
  previewGameIndexHtmlPath: string;
}

export interface FolderServerParameters {
  port: number;
  root: string;
  open: boolean;
  wait: number;
  watch: string[];
}

export interface DebuggerServerAddress {
  address: string;
  port: number;
  /** The token that a game must present to connect. */
  token: string;
}

export interface ExternalEditorInput {
  name: string;
  resources: { name: string; dataUrl: string; localFilePath?: string }[];
  /** They are also used elsewhere in the project: overwriting changes them there, too. */
  isShared?: boolean;
  /** What the external editor stored at its last save. */
  externalEditorData?: unknown;
  singleFrame?: boolean;
  fps?: number;
  isLooping?: boolean;
}

export interface ExternalEditorOutput {
  resources: {
    /** The resource to overwrite; absent for a new one. */
    name?: string;
    dataUrl: string;
    localFilePath?: string;
    extension: string;
    originalIndex?: number;
  }[];
  baseNameForNewResources: string;
  externalEditorData: unknown;
}

export interface ChatPresence {
  details: string;
  state: string;
  startTimestamp?: number;
  largeImageKey?: string;
  largeImageText?: string;
}

export interface ProjectSnapshot {
  file?: string | null;
  /** It has changes that its file lacks. */
  hasUnsavedChanges?: boolean;
  /** The project is the one that the panel has, and its `project` null. */
  isKnown?: boolean;
  /** Its JSON. Projects can have many megabytes: only the main process parses them. */
  project: Uint8Array | null;
}

/** As in the Chat Completions protocol. */
export interface ChatToolCall {
  id: string;
  type: 'function';
  function: { name: string; arguments: string };
}

export type ChatPart = { type: 'text'; text: string } | { type: 'image_url'; image_url: { url: string } };

export interface ChatReply {
  role: 'assistant';
  content: string | null;
  tool_calls?: ChatToolCall[];
  /** Signatures and reasoning that some providers want back as they sent them. */
  [field: string]: unknown;
}

export type ChatMessage =
  | { role: 'system'; content: string }
  | { role: 'user'; content: string | ChatPart[] }
  | { role: 'tool'; tool_call_id: string; content: string }
  | ChatReply;

export interface ChatTool {
  type: 'function';
  function: { name: string; description: string; parameters: object };
}

export interface ChatCompletionRequest {
  messages: ChatMessage[];
  tools: ChatTool[];
}

export type ChatCompletion = { reply: ChatReply } | { error: { code: string; message: string } };

/** A connection is lost when the program ends, unless its key could be remembered. */
export type AiProviderState = 'connected' | 'not connected' | 'connection lost';

/** What the panel has the editor open. A copy was just made of the open project, a newer version before that. */
export type OpenedByPanel = 'new game' | 'copy' | 'former version' | 'newer version';

/** The editor's theme, which the panel follows. */
export interface PanelTheme {
  colorScheme: 'light' | 'dark';
  /** The CSS custom properties of its palette. */
  properties: Record<string, string>;
}
