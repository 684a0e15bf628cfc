import type { WindowOptions, Windows } from '../api';
import type { BrowserListener, BrowserProcess, OpenedPage } from './BrowserProcess';
import type { Browsers } from './Browsers';
import type { PageServices } from './ChromiumPage';
import { ChromiumWindow, type ChromiumWindowOptions, type WindowListener } from './ChromiumWindow';
import type { TargetInfo } from './protocol';

interface WindowsListener extends WindowListener {
  /** A window could not be opened. */
  onFailure(error: Error): void;
}

/** The windows that are open, and which of the browser's pages belongs to which. */
export class ChromiumWindows implements Windows, BrowserListener {
  private readonly open = new Set<ChromiumWindow>();
  /** Windows that the browser was asked for, by the URL at which each starts. */
  private readonly awaited = new Map<string, ChromiumWindow>();
  private readonly byTarget = new Map<string, { window: ChromiumWindow; browser: BrowserProcess }>();
  /** The windows whose developer tools are open, by the target of these. */
  private readonly inspected = new Map<string, ChromiumWindow>();
  private nextId = 1;
  browsers!: Browsers;

  constructor(
    private readonly shared: PageServices,
    private readonly isHeadless: boolean,
    private readonly listener: WindowsListener,
  ) {}

  create(options: WindowOptions = {}): ChromiumWindow {
    const partition = options.partition ?? options.parent?.partition ?? 'default';
    const window = this.add({ ...options, partition, openedFrom: this.getFocused() });
    const url = this.shared.server.getWindowUrl(window.webContents);
    this.awaited.set(url, window);
    this.openInBrowser(window, url).catch((error) => {
      this.listener.onFailure(error);
      window.handleClosed();
    });
    return window;
  }

  private async openInBrowser(window: ChromiumWindow, url: string): Promise<void> {
    const open = async (): Promise<void> => {
      // A headless browser is the only way to get an invisible window.
      const isHeadless = this.isHeadless || window.options.show === false;
      const browser = await this.browsers.open(window.partition, url, isHeadless);
      await Promise.race([window.webContents.connected, browser.exit]);
    };
    const isMissing = (): boolean => this.awaited.has(url) && !window.isDestroyed();
    await open();
    // A browser whose last window was closed just now can take the request, and exit without opening the window.
    if (isMissing()) await open();
    if (isMissing()) throw new Error('The browser ended before it had opened the window.');
  }

  getAll(): ChromiumWindow[] {
    return [...this.open];
  }

  getFocused(): ChromiumWindow | null {
    return this.getAll().find((window) => window.isFocused()) ?? null;
  }

  onPage({ info, page }: OpenedPage, browser: BrowserProcess): void {
    // The developer tools are windows of the browser's own.
    if (info.url.startsWith('devtools:')) return;
    const window = this.awaited.get(info.url) ?? this.adoptPopOut(info);
    this.awaited.delete(info.url);
    if (!window) {
      // Not allowed: a page opened this one in a way that couldn't be intercepted.
      browser.conversation.send('Target.closeTarget', { targetId: info.targetId }).catch(() => {});
      return;
    }
    this.byTarget.set(info.targetId, { window, browser });
    window.attach({ browser, page, targetId: info.targetId }, info);
  }

  onPageChanged({ targetId, url }: TargetInfo, browser: BrowserProcess): void {
    this.byTarget.get(targetId)?.window.webContents.setUrl(url);
    if (url.startsWith('devtools:') && !this.inspected.has(targetId))
      void this.noteDevTools(targetId, browser);
  }

  onPageCrashed(targetId: string): void {
    this.byTarget.get(targetId)?.window.webContents.events.emit('crashed');
  }

  onPageClosed(targetId: string): void {
    this.byTarget.get(targetId)?.window.handleClosed();
    this.byTarget.delete(targetId);
    this.inspected.get(targetId)?.webContents.events.emit('devtools-closed');
    this.inspected.delete(targetId);
  }

  onExit(browser: BrowserProcess, failure: string | null): void {
    if (failure) this.shared.reportError('The browser has ended unexpectedly:', failure);
    for (const [targetId, { window, browser: shownBy }] of this.byTarget) {
      if (shownBy !== browser) continue;
      // Whoever listens closes the window, when its user knows.
      if (failure && window.webContents.events.has('crashed')) this.onPageCrashed(targetId);
      else this.onPageClosed(targetId);
      this.byTarget.delete(targetId);
    }
  }

  /** A window that one of our pages opened with `window.open`, and was allowed to. */
  private adoptPopOut({ openerId = '' }: TargetInfo): ChromiumWindow | null {
    const opener = this.byTarget.get(openerId)?.window;
    const expected = opener?.webContents.expectedWindows.shift();
    if (!opener || !expected) return null;
    const window = this.add({ ...expected.options, parent: opener, partition: opener.partition });
    opener.adoptPopOut(window);
    opener.webContents.events.emit('did-create-window', window, expected.request);
    return window;
  }

  /** Developer tools have opened, by our request or the user's: finds the window that they belong to. */
  private async noteDevTools(devToolsId: string, { conversation }: BrowserProcess): Promise<void> {
    for (const [targetId, { window }] of this.byTarget) {
      const found = await conversation.send('Target.getDevToolsTarget', { targetId }).catch(() => null);
      if (found?.targetId !== devToolsId || this.inspected.has(devToolsId)) continue;
      this.inspected.set(devToolsId, window);
      window.webContents.events.emit('devtools-opened');
    }
  }

  private add(options: ChromiumWindowOptions): ChromiumWindow {
    const window = new ChromiumWindow(this.nextId++, options, this.shared, this.listener);
    this.open.add(window);
    window.on('closed', () => this.open.delete(window));
    return window;
  }
}
