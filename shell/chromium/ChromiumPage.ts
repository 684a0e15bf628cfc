import { randomUUID } from 'node:crypto';
import type {
  Bridge,
  ChannelEvent,
  Rectangle,
  ShellWindow,
  ViewContent,
  WebContents,
  WebContentsEvents,
  WindowOpenRequest,
  WindowOptions,
} from '../api';
import { Emitter } from '../Emitter';
import type { BrowserProcess } from './BrowserProcess';
import { ChromiumView } from './ChromiumView';
import { type Conversation, GoneError } from './DebuggingPipe';
import { PageBridgeEnd } from './PageBridgeEnd';
import type { PageChannels } from './PageChannels';
import type { PageServer } from './PageServer';
import type { BridgeSettings } from './page/bridge';
import type { Shortcut, WatcherMessage } from './page/watcher';
import type { RemoteObject, TargetInfo } from './protocol';
import { readWatcherMessage } from './readWatcherMessage';

/** The browser's target for a page. */
export interface Connection {
  browser: BrowserProcess;
  page: Conversation;
  targetId: string;
}

/** What the pages of a shell share. */
export interface PageServices {
  server: PageServer;
  /** The origin of the app's own pages: only they get a bridge. */
  origin: string;
  channels: PageChannels;
  /** The scripts of `page/`, as one string that defines `shellPage`. */
  pageScripts: string;
  reportError(message: string, error: unknown): void;
  getShortcuts(): Shortcut[];
}

type WindowOpenHandler = Parameters<WebContents['setWindowOpenHandler']>[0];

/** The isolated world in which the watcher runs, out of reach of the page's own scripts. */
const watcherWorld = 'desktop-shell';

let nextViewId = 1;

const consoleLevels: Record<string, number> = { debug: 0, warning: 2, error: 3, assert: 3 };

export class ChromiumPage implements WebContents {
  readonly events = new Emitter<WebContentsEvents>();
  readonly on = this.events.on;
  /** Where the window's first document is waited for: the first URL that is loaded. */
  readonly firstUrl: Promise<string>;
  /** Windows that the page was allowed to open, and that the browser hasn't reported yet. */
  readonly expectedWindows: { request: WindowOpenRequest; options: WindowOptions }[] = [];
  private chooseFirstUrl: ((url: string) => void) | null = null;
  /** Null until the browser asks for it, and false once the user has stopped that, with Escape for example. */
  isFirstUrlAwaited: boolean | null = null;
  /** The browser's target, once it has opened the page. */
  readonly connected: Promise<Connection>;
  private connect!: (connection: Connection) => void;
  private decideAboutWindow: WindowOpenHandler = () => ({ action: 'deny' });
  private readonly bridge: PageBridgeEnd | null;
  private readonly access: ReturnType<PageServer['grant']> | null;
  private readonly views = new Set<ChromiumView>();
  /** The watcher's isolated worlds in the page's frames. */
  private readonly watchers = new Set<number>();
  private readonly watcherSecret = randomUUID();
  private hasShortcuts = true;
  /** The page can do nothing until another window has answered. */
  isStandingStill = false;
  /** The window was opened by another page, which renders into it. */
  isPopOut = false;
  private url = '';
  /** What the shell itself has the window load. */
  private wantedUrl = '';
  /** What a page loads before it has its scripts gets them too late, and isn't reported. */
  private ready: Promise<unknown> | null = null;
  private isGone = false;

  constructor(
    readonly id: number,
    private readonly window: ShellWindow,
    private readonly granted: Bridge | undefined,
    private readonly shared: PageServices,
    private readonly onWatcherMessage: (message: WatcherMessage) => void,
  ) {
    this.firstUrl = new Promise((resolve) => {
      this.chooseFirstUrl = resolve;
    });
    this.connected = new Promise((resolve) => {
      this.connect = resolve;
    });
    const event: ChannelEvent = { sender: this, window };
    this.bridge = granted
      ? new PageBridgeEnd(
          shared.origin,
          granted,
          shared.channels,
          event,
          (request) => this.mayOpenWindow(request),
          shared.reportError,
        )
      : null;
    this.access = this.bridge && shared.server.grant(this.bridge);
  }

  /** The browser has opened the page. None of its scripts has run yet, unless it is a pop-out. */
  attach(connection: Connection, info: TargetInfo): void {
    const { page, browser } = connection;
    const send = sendOnly(page);
    const guardsNavigation = this.events.has('will-navigate');
    this.watch(page, guardsNavigation);
    if (guardsNavigation) send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] });
    this.watchFrames(browser, page);
    if (this.granted && this.bridge && this.access) {
      const services = (this.granted.services ?? []).map(
        (service) => [service, this.shared.channels.getFunctionNames(service)] as const,
      );
      const settings: BridgeSettings = {
        origin: this.shared.origin,
        bridge: this.access.bridge,
        files: this.access.files,
        services: Object.fromEntries(services),
        constants: this.bridge.getConstants(),
      };
      this.ready = this.addScript(send, `shellPage.installBridge(${JSON.stringify(settings)});`);
    } else this.ready = this.addScript(send, 'shellPage.refuseWindows();');

    this.setUrl(info.url);
    this.wantedUrl = info.url;
    this.listen(page, info.targetId, browser.isHeadless);
    // The document of a pop-out has loaded before.
    this.countAsUsed(page);
    this.connect(connection);
  }

  /**
   * The browser lets a page ask before it closes only after the user has clicked or typed there. Agents can change a project
   * in a window that nobody has touched.
   */
  private countAsUsed(page: Conversation): void {
    if (this.bridge || this.isPopOut)
      sendOnly(page)('Runtime.evaluate', { expression: '0', userGesture: true });
  }

  private watch(target: Conversation, guardsNavigation: boolean): void {
    const send = sendOnly(target);
    // Without it there are no bindings.
    send('Runtime.enable', {});
    freeLoggedObjects(target);
    send('Runtime.addBinding', { name: 'tellShell', executionContextName: watcherWorld });
    send('Page.enable', {});
    void this.addScript(
      send,
      `shellPage.installWatcher((message) => tellShell(JSON.stringify(message)), ${guardsNavigation}, '${this.watcherSecret}');`,
      watcherWorld,
    );
  }

  /** A frame of another site has a process and a session of its own, and so have the frames inside of it. */
  private watchFrames(browser: BrowserProcess, parent: Conversation): void {
    parent.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const frame = browser.openConversation(sessionId);
      const send = sendOnly(frame);
      const view = [...this.views].find(({ frameId }) => frameId === targetInfo.targetId);
      this.watch(frame, false);
      this.watchFrames(browser, frame);
      if (view?.script) void this.addScript(send, view.script);
      if (view) view.attach(frame);
      // Games play there: what they could ask for besides is none of the page's business.
      else
        frame.on('Runtime.bindingCalled', ({ payload }) => {
          const message = readWatcherMessage(payload);
          if (message?.type === 'key') this.events.emit('frame-key', message.key);
        });
      send('Runtime.runIfWaitingForDebugger', {});
    });
    parent.on('Target.detachedFromTarget', ({ sessionId }) => browser.endConversation(sessionId));
    sendOnly(parent)('Target.setAutoAttach', {
      autoAttach: true,
      // With true, workers would wait too, and nobody would ever resume them: the filter leaves them out.
      waitForDebuggerOnStart: false,
      flatten: true,
      filter: [{ type: 'iframe' }],
    });
  }

  private addScript(send: Conversation['send'], call: string, worldName?: string): Promise<unknown> {
    const source = `(() => { ${this.shared.pageScripts}\n${call} })();`;
    return send('Page.addScriptToEvaluateOnNewDocument', { source, worldName, runImmediately: true });
  }

  private listen(page: Conversation, mainFrame: string, isHeadless: boolean): void {
    // A frame of another site can navigate the window, and the watcher hears nothing of that.
    let isRefused = false;
    page.on('Fetch.requestPaused', ({ requestId, frameId }) => {
      if (isRefused && frameId === mainFrame)
        sendOnly(page)('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
      else sendOnly(page)('Fetch.continueRequest', { requestId });
    });
    page.on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) => {
      const isSameDocument = /samedocument/i.test(navigationType);
      const isMainFrame = frameId === mainFrame;
      const isUnasked = navigationType === 'differentDocument' && url !== this.wantedUrl;
      if (isMainFrame) isRefused = isUnasked && this.isPrevented(url);
      if (isMainFrame && isRefused) return;
      const view = [...this.views].find((each) => each.url === url);
      if (view) view.frameId = frameId;
      if (isMainFrame && !isSameDocument) {
        for (const view of this.views) view.destroy();
        this.watchers.clear();
        this.bridge?.restart();
      }
      this.events.emit('did-start-navigation', { url, isMainFrame, isSameDocument });
    });
    page.on('Page.javascriptDialogOpening', ({ type }) => {
      const answer = (accept: boolean): void =>
        this.perform(() => page.send('Page.handleJavaScriptDialog', { accept }));
      const wantsToStay = type === 'beforeunload';
      // A pop-out that prevents closing is closed by its opener as soon as possible.
      if (this.isPopOut && wantsToStay) answer(false);
      // The dialog is invisible: the page would block forever.
      else if (isHeadless) answer(wantsToStay);
      // This one is invisible too: it is dismissed before it is drawn.
      else if (wantsToStay && this.events.has('will-prevent-unload')) {
        answer(false);
        this.events.emit('will-prevent-unload');
      }
    });
    page.on('Page.loadEventFired', () => {
      this.countAsUsed(page);
      this.events.emit('did-finish-load');
    });
    page.on('Runtime.bindingCalled', ({ payload, executionContextId }) => {
      const message = readWatcherMessage(payload);
      if (!message) return;
      if (message.type === 'ready') this.giveShortcuts(executionContextId);
      else if (message.type === 'navigate') this.leave(message.url);
      else if (message.type === 'key') this.events.emit('frame-key', message.key);
      // Links never open windows of the app, only scripts do: the handler is only notified of them.
      else if (message.type === 'open') this.decideAboutWindow({ features: '', ...message });
      else this.onWatcherMessage(message);
    });
    page.on('Runtime.consoleAPICalled', ({ type, args }) => {
      const text = args.map(describe).join(' ');
      this.events.emit('console-message', { level: consoleLevels[type] ?? 1, text });
    });
    page.on('Runtime.exceptionThrown', ({ exceptionDetails: { text, exception } }) =>
      this.events.emit('console-message', { level: 3, text: exception?.description ?? text }),
    );
  }

  /** The page wants to navigate to another document: listeners may prevent it. */
  private leave(url: string): void {
    if (!this.isPrevented(url))
      this.loadURL(url).catch((error) => this.shared.reportError(`Could not open ${url}:`, error));
  }

  private isPrevented(url: string): boolean {
    let isPrevented = false;
    const preventDefault = (): void => {
      isPrevented = true;
    };
    this.events.emit('will-navigate', { preventDefault }, url);
    return isPrevented;
  }

  /** Asks the window-open handler, and remembers the options of an allowed window. */
  private mayOpenWindow(request: WindowOpenRequest): boolean {
    const decision = this.decideAboutWindow(request);
    if (decision.action === 'allow') this.expectedWindows.push({ request, options: decision.options ?? {} });
    return decision.action === 'allow';
  }

  addView(content: ViewContent): ChromiumView {
    const view = new ChromiumView(nextViewId++, this.window, this, this.shared, content);
    this.views.add(view);
    return view;
  }

  removeView(view: ChromiumView): void {
    this.views.delete(view);
  }

  /** Calls a function that the watcher has defined in the page. */
  tellWatchers(expression: string): void {
    this.perform(({ page }) =>
      Promise.all(
        [...this.watchers].map((contextId) =>
          // Its frame may be gone by now.
          page.send('Runtime.evaluate', { expression, contextId }).catch(() => {}),
        ),
      ),
    );
  }

  /** From now on the application menu's shortcuts do nothing here. */
  takeShortcuts(): void {
    this.hasShortcuts = false;
    this.giveShortcuts();
  }

  /** Sends the application menu's shortcuts to every frame, or to one that has just loaded. */
  giveShortcuts(onlyTo?: number): void {
    if (onlyTo !== undefined) this.watchers.add(onlyTo);
    const shortcuts = this.hasShortcuts ? this.shared.getShortcuts() : [];
    const expression = `setShellShortcuts(${JSON.stringify(shortcuts)})`;
    this.perform(({ page }) =>
      Promise.all(
        (onlyTo === undefined ? [...this.watchers] : [onlyTo]).map((contextId) =>
          // Its frame may be gone by now.
          page
            .send('Runtime.evaluate', { expression, contextId })
            .catch(() => this.watchers.delete(contextId)),
        ),
      ),
    );
  }

  /** Blocks or unblocks the user's input to the page. */
  setInert(isInert: boolean): void {
    this.perform(async ({ page }) => {
      this.isStandingStill = isInert;
      await page.send('Input.setIgnoreInputEvents', { ignore: isInert });
      const expression = `setShellInert(${isInert})`;
      const answers = [...this.watchers].map((contextId) =>
        page.send('Runtime.evaluate', { expression, contextId }),
      );
      if (!isInert) return void Promise.allSettled(answers);
      // A page that responds now isn't blocked on the other window. It can make itself inert, and then still reports
      // when it gets the focus; a page whose input is ignored gets no focus events.
      await Promise.allSettled(answers);
      if (!this.isStandingStill) return;
      this.isStandingStill = false;
      await page.send('Input.setIgnoreInputEvents', { ignore: false });
    });
  }

  /** Runs a function as soon as the page is attached. */
  perform(action: (connection: Connection) => Promise<unknown>): void {
    this.connected
      .then((connection) => (this.isGone ? undefined : action(connection)))
      .catch((error) => {
        if (!this.isGone && !(error instanceof GoneError))
          this.shared.reportError('The browser refused a command:', error);
      });
  }

  /** Closes the page if it agrees. One that is just being replaced isn't asked. */
  close(): void {
    this.perform(async ({ browser, page }) => {
      await browser.untilStored(page);
      await page.send('Page.close', {}).catch(() => this.closeTarget());
    });
  }

  /** Closes the page without asking it, also one that the browser is still about to open. */
  closeTarget(): void {
    void this.connected.then(({ browser, page, targetId }) => browser.closePage(targetId, page));
  }

  setUrl(url: string): void {
    this.url = url;
  }

  handleClosed(): void {
    this.isGone = true;
    for (const view of this.views) view.destroy();
    this.access?.revoke();
    this.bridge?.close();
    // The server would wait for it for ever.
    this.chooseFirstUrl?.('about:blank');
    this.events.emit('destroyed');
  }

  isDestroyed(): boolean {
    return this.isGone;
  }

  getURL(): string {
    return this.url;
  }

  async loadURL(address: string): Promise<void> {
    const url = address.startsWith('file:') ? this.shared.server.getLocalPageUrl(address) : address;
    const isLoaded = new Promise<void>((resolve, reject) => {
      const stops = [
        this.on('did-finish-load', () => finish(resolve)),
        this.on('did-fail-load', (error) => finish(() => reject(new Error(error)))),
        this.on('destroyed', () => finish(() => reject(new Error('The window was closed.')))),
      ];
      const finish = (settle: () => void): void => {
        for (const stop of stops) stop();
        settle();
      };
    });
    const chooseFirstUrl = this.chooseFirstUrl;
    this.chooseFirstUrl = null;
    this.perform(async ({ browser, page }) => {
      if (chooseFirstUrl) {
        const cookies = [this.shared.server.windowCookie];
        await browser.conversation.send('Storage.setCookies', { cookies });
        chooseFirstUrl(url);
        if (this.isFirstUrlAwaited !== false) return;
      }
      this.wantedUrl = new URL(url).href;
      await this.ready;
      const { errorText } = await page.send('Page.navigate', { url });
      if (errorText) this.events.emit('did-fail-load', errorText);
    });
    return isLoaded;
  }

  reload(): void {
    this.perform(({ page }) => page.send('Page.reload', {}));
  }

  send(channel: string, ...args: unknown[]): void {
    if (!this.isGone) this.bridge?.send(channel, args);
  }

  async executeJavaScript(code: string): Promise<unknown> {
    const { page } = await this.connected;
    const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
      expression: code,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }

  async getProcessId(): Promise<number> {
    return (await this.connected).browser.processId;
  }

  /** A screen without task bars and docks: the one with the middle of a window, or else the primary one. */
  async getWorkArea(shown?: Rectangle): Promise<Rectangle> {
    const { page } = await this.connected;
    const { screenInfos } = await page.send('Emulation.getScreenInfos', {});
    const [x, y] = shown ? [shown.x + shown.width / 2, shown.y + shown.height / 2] : [NaN, NaN];
    const { availLeft, availTop, availWidth, availHeight } =
      screenInfos.find(
        ({ availLeft: left, availTop: top, availWidth: width, availHeight: height }) =>
          x >= left && x < left + width && y >= top && y < top + height,
      ) ??
      screenInfos.find(({ isPrimary }) => isPrimary) ??
      screenInfos[0]!;
    return { x: availLeft, y: availTop, width: availWidth, height: availHeight };
  }

  openDevTools(): void {
    this.perform(({ browser, targetId }) => browser.conversation.send('Target.openDevTools', { targetId }));
  }

  setWindowOpenHandler(decide: WindowOpenHandler): void {
    this.decideAboutWindow = decide;
  }
}

/** For commands whose results aren't awaited. A page that closes immediately needs none of them. */
const sendOnly =
  (conversation: Conversation): Conversation['send'] =>
  (command, parameters) => {
    const answer = conversation.send(command, parameters);
    answer.catch(() => {});
    return answer;
  };

/** The browser keeps all objects that a page logs, for a debugger to look into them, until it is told to drop them. */
function freeLoggedObjects(target: Conversation): void {
  let lastTime = Number.NEGATIVE_INFINITY;
  const free = (): void => {
    const now = performance.now();
    // A game may log in each frame.
    if (now - lastTime < 1000) return;
    lastTime = now;
    sendOnly(target)('Runtime.releaseObjectGroup', { objectGroup: 'console' });
  };
  target.on('Runtime.consoleAPICalled', free);
  target.on('Runtime.exceptionThrown', free);
}

const describe = ({ value, description, type }: RemoteObject): string =>
  typeof value === 'string' ? value : (description ?? JSON.stringify(value) ?? type);
