import { setTimeout as delay } from 'node:timers/promises';
import type { Rectangle, ShellView, ShellWindow, ViewContent, WindowEvents, WindowOptions } from '../api';
import { Emitter } from '../Emitter';
import { ChromiumPage, type Connection, type PageServices } from './ChromiumPage';
import type { Conversation } from './DebuggingPipe';
import type { Shortcut, WatcherMessage } from './page/watcher';
import type { Bounds, TargetInfo, WindowState } from './protocol';

export interface WindowListener {
  /** Called after all listeners of the window itself. */
  onClosed(window: ChromiumWindow): void;
  onFocusChange(window: ChromiumWindow): void;
  /** A shortcut of the application menu was pressed in the window. */
  onShortcut(window: ChromiumWindow, shortcut: Shortcut): void;
}

export interface ChromiumWindowOptions extends WindowOptions {
  partition: string;
  /** The window that had the focus. */
  openedFrom?: ChromiumWindow | null;
}

/** How long after opening a window can lose its requested state, and when that is checked. */
const settlingPauses = [150, 300, 600];

/** A user who leaves a message box twice within this time isn't brought back to it. */
const stubbornTime = 3000;

/** A window of the browser that shows one page of ours, without tabs or address bar. */
export class ChromiumWindow implements ShellWindow {
  readonly webContents: ChromiumPage;
  readonly events = new Emitter<WindowEvents>();
  readonly on = this.events.on;
  private bounds: Rectangle;
  private state: WindowState = 'normal';
  /** What the app last asked for, while the user may have chosen another state since. */
  private wantedState: WindowState = 'normal';
  private title: string;
  private backgroundColor = '#ffffff';
  private hasFocus = false;
  private isGone = false;
  private openModals = 0;
  private isKeptAwake = false;
  /** The windows into which its page renders, too. */
  private readonly popOuts = new Set<ChromiumWindow>();
  /** Itself, or the pop-out that the user last worked in: what its page opens belongs over that one. */
  private front: ChromiumWindow = this;

  constructor(
    readonly id: number,
    readonly options: ChromiumWindowOptions,
    shared: PageServices,
    private readonly listener: WindowListener,
  ) {
    const { x = 0, y = 0, width = 800, height = 600, title = '', parent, modal } = options;
    this.bounds = { x, y, width, height };
    this.title = title;
    this.webContents = new ChromiumPage(id, this, options.bridge, shared, (message) => this.receive(message));
    const stop = parent?.on('closed', () => this.destroy());
    this.on('closed', () => stop?.());
    this.on('focus', () => {
      this.front = this;
    });
    if (modal && parent instanceof ChromiumWindow) parent.waitFor(this);
  }

  /** The browser has opened the window. */
  attach(connection: Connection, info: TargetInfo): void {
    this.webContents.attach(connection, info);
    const { backgroundColor, width, height, x: left, y: top, useContentSize } = this.options;
    if (backgroundColor) this.setBackgroundColor(backgroundColor);
    const bounds = { left, top, width, height };
    if (Object.values(bounds).some((value) => value !== undefined)) this.change(bounds);
    if (useContentSize && width && height)
      this.perform((browser, windowId) =>
        browser.send('Browser.setContentsSize', { windowId, width, height }),
      );
    // A page positions the pop-outs that it renders into.
    if (left === undefined && top === undefined && !this.webContents.isPopOut)
      this.perform((browser, windowId) => this.moveToCenter(browser, windowId));
    void this.settle();
  }

  /** Its page has opened a window to render into. */
  adoptPopOut(popOut: ChromiumWindow): void {
    popOut.webContents.isPopOut = true;
    this.popOuts.add(popOut);
    popOut.on('focus', () => {
      this.front = popOut;
    });
    popOut.on('closed', () => {
      this.popOuts.delete(popOut);
      if (this.front === popOut) this.front = this;
    });
  }

  get partition(): string {
    return this.options.partition;
  }

  handleClosed(): void {
    if (this.isGone) return;
    this.isGone = true;
    this.setFocused(false);
    this.webContents.handleClosed();
    this.events.emit('closed');
    this.listener.onClosed(this);
  }

  isDestroyed(): boolean {
    return this.isGone;
  }

  close(): void {
    this.webContents.close();
  }

  destroy(): void {
    this.webContents.closeTarget();
    this.handleClosed();
  }

  show(): void {
    this.focus();
  }

  showInactive(): void {
    if (this.isMinimized()) this.restore();
  }

  hide(): void {
    this.minimize();
  }

  focus(): void {
    if (this.isMinimized()) this.restore();
    this.webContents.perform(({ page }) => page.send('Page.bringToFront', {}));
  }

  isFocused(): boolean {
    return this.hasFocus;
  }

  isVisible(): boolean {
    return !this.isGone && this.options.show !== false && !this.isMinimized();
  }

  maximize(): void {
    this.setState('maximized');
  }

  unmaximize(): void {
    if (this.isMaximized()) this.setState('normal');
  }

  isMaximized(): boolean {
    return this.state === 'maximized';
  }

  minimize(): void {
    this.setState('minimized');
  }

  restore(): void {
    // The browser restores the state that the window had before.
    if (this.isMinimized()) this.setState('normal');
  }

  isMinimized(): boolean {
    return this.state === 'minimized';
  }

  setFullScreen(isFullScreen: boolean): void {
    if (isFullScreen !== this.isFullScreen()) this.setState(isFullScreen ? 'fullscreen' : 'normal');
  }

  isFullScreen(): boolean {
    return this.state === 'fullscreen';
  }

  setTitle(title: string): void {
    this.title = title;
    // Not awaited: the page may be blocked, waiting for this very call.
    this.webContents.perform(({ page }) =>
      page.send('Runtime.evaluate', { expression: `document.title = ${JSON.stringify(title)}` }),
    );
  }

  getTitle(): string {
    return this.title;
  }

  setBounds(bounds: Partial<Rectangle>): void {
    this.change({ left: bounds.x, top: bounds.y, width: bounds.width, height: bounds.height });
  }

  getBounds(): Rectangle {
    return this.bounds;
  }

  setBackgroundColor(cssColor: string): void {
    const color = parseColor(cssColor);
    if (!color) return;
    this.backgroundColor = cssColor;
    this.webContents.perform(({ page }) =>
      page.send('Emulation.setDefaultBackgroundColorOverride', { color }),
    );
  }

  getBackgroundColor(): string {
    return this.backgroundColor;
  }

  setTitleBarOverlay(): void {
    // The system's title bar is above the page, in the system's colours: nothing is drawn over it.
  }

  setMenuBarVisibility(): void {
    // There is no menu bar, whatever is asked: the menu's shortcuts work without it.
  }

  removeMenu(): void {
    this.webContents.takeShortcuts();
  }

  addView(content: ViewContent): ShellView {
    return this.webContents.addView(content);
  }

  block(): () => void {
    const windows = [this, ...this.popOuts];
    for (const window of windows) window.countModal(1);
    return () => {
      for (const window of windows) window.countModal(-1);
    };
  }

  private countModal(change: 1 | -1): void {
    const wasOpen = this.openModals > 0;
    this.openModals += change;
    const isOpen = this.openModals > 0;
    if (isOpen !== wasOpen) this.webContents.setInert(isOpen);
  }

  private receive(message: WatcherMessage): void {
    if (message.type === 'shortcut') this.listener.onShortcut(this, message.shortcut);
    else if (message.type === 'title') this.title = message.title;
    else if (message.type === 'hidden') this.keepAwake();
    else {
      this.webContents.perform((connection) => this.look(connection));
      if (message.type === 'resize') this.events.emit('resize');
      else if (!this.isKeptAwake) this.setFocused(message.type === 'focus');
    }
  }

  /**
   * A page stops rendering and its timers are throttled while its window is minimised, but games under test and the
   * assistant must keep running: until the window is restored, the browser emulates focus.
   */
  private keepAwake(): void {
    if (this.isKeptAwake) return;
    this.webContents.perform(async ({ page, browser: { conversation }, targetId }) => {
      const isMinimized = async (): Promise<boolean> => {
        this.state = (await conversation.send('Browser.getWindowForTarget', { targetId })).bounds.windowState;
        return this.isMinimized();
      };
      if (!(await isMinimized())) return;
      this.isKeptAwake = true;
      this.setFocused(false);
      await page.send('Emulation.setFocusEmulationEnabled', { enabled: true });
      while (await isMinimized()) await delay(300);
      this.isKeptAwake = false;
      await page.send('Emulation.setFocusEmulationEnabled', { enabled: false });
      this.setFocused((await this.webContents.executeJavaScript('document.hasFocus()')) === true);
    });
  }

  private setFocused(hasFocus: boolean): void {
    if (this.hasFocus === hasFocus) return;
    this.hasFocus = hasFocus;
    this.events.emit(hasFocus ? 'focus' : 'blur');
    this.listener.onFocusChange(this);
  }

  /** Modal: takes no input while the other window is open, and redirects the focus there. */
  private waitFor(modal: ChromiumWindow): void {
    const unblock = this.block();
    const stops = [this, ...this.popOuts].map((window) => window.on('focus', () => modal.focus()));
    let cameBackAt = 0;
    modal.on('blur', () => {
      // There is no way to tell whether the user came to this blocked window or switched to another program. A user who
      // really wants to leave does so again right away.
      if (!this.webContents.isStandingStill || Date.now() - cameBackAt < stubbornTime) return;
      cameBackAt = Date.now();
      modal.focus();
    });
    modal.on('closed', () => {
      for (const stop of stops) stop();
      unblock();
    });
  }

  private setState(windowState: WindowState): void {
    const former = this.state;
    this.state = this.wantedState = windowState;
    // Leaving full screen or the minimised state has to go through the normal state.
    const isOnTheWay =
      windowState !== 'normal' &&
      (former === 'fullscreen' || (former === 'minimized' && windowState !== 'minimized'));
    if (isOnTheWay) this.change({ windowState: 'normal' });
    this.change({ windowState });
  }

  /** A system that is only about to show a window can lose the requested state, so it is sent again. */
  private async settle(): Promise<void> {
    for (const pause of settlingPauses) {
      await delay(pause, null, { ref: false });
      this.perform(async (browser, windowId, { windowState }) => {
        if (windowState === 'normal' && this.wantedState !== 'normal')
          await browser.send('Browser.setWindowBounds', {
            windowId,
            bounds: { windowState: this.wantedState },
          });
      });
    }
  }

  private change(bounds: Bounds): void {
    this.perform((browser, windowId) => browser.send('Browser.setWindowBounds', { windowId, bounds }));
  }

  /** Runs an operation on the browser's window, and records its bounds and state afterwards. */
  private perform(
    action: (browser: Conversation, windowId: number, before: Required<Bounds>) => Promise<unknown>,
  ): void {
    this.webContents.perform(async (connection) => {
      const { browser, targetId } = connection;
      const { windowId, bounds } = await browser.conversation.send('Browser.getWindowForTarget', {
        targetId,
      });
      await action(browser.conversation, windowId, bounds);
      await this.look(connection);
    });
  }

  /** Records the window's bounds and state. */
  private async look({ browser: { conversation }, targetId }: Connection): Promise<void> {
    const { bounds } = await conversation.send('Browser.getWindowForTarget', { targetId });
    this.bounds = { x: bounds.left, y: bounds.top, width: bounds.width, height: bounds.height };
    const wasMaximized = this.isMaximized();
    this.state = bounds.windowState;
    if (this.isMaximized() !== wasMaximized) this.events.emit(wasMaximized ? 'unmaximize' : 'maximize');
  }

  /** Over the parent, or in the middle of the screen that the user works on. */
  private async moveToCenter(browser: Conversation, windowId: number): Promise<void> {
    const { width, height } = this.bounds;
    const { parent, openedFrom } = this.options;
    const front = parent instanceof ChromiumWindow ? parent.front : null;
    const near = front ?? openedFrom;
    // The user may have moved it, which fires no event.
    if (near && !near.isDestroyed()) await near.look(await near.webContents.connected);
    const area = front?.getBounds() ?? (await this.webContents.getWorkArea(openedFrom?.getBounds()));
    const left = area.x + Math.max(0, Math.round((area.width - width) / 2));
    const top = area.y + Math.max(0, Math.round((area.height - height) / 2));
    await browser.send('Browser.setWindowBounds', { windowId, bounds: { left, top } });
  }
}

function parseColor(color: string): { r: number; g: number; b: number } | null {
  const [, short, long] = /^#(?:([0-9a-f]{3})|([0-9a-f]{6}))$/i.exec(color) ?? [];
  const digits = long ?? short?.replace(/./g, '$&$&');
  if (!digits) return null;
  const value = Number.parseInt(digits, 16);
  return { r: value >> 16, g: (value >> 8) & 255, b: value & 255 };
}
