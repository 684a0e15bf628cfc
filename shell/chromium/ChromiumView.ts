import type { Rectangle, ShellView, ShellWindow, ViewContent, ViewEvents } from '../api';
import { Emitter } from '../Emitter';
import type { ChromiumPage, PageServices } from './ChromiumPage';
import type { Conversation } from './DebuggingPipe';
import { PageBridgeEnd } from './PageBridgeEnd';
import { viewOrigin } from './PageServer';
import type { EmbeddedView } from './page/watcher';

/** A page in a frame over a window's page. It is another site, so the browser gives it a process of its own. */
export class ChromiumView implements ShellView {
  private readonly events = new Emitter<ViewEvents>();
  readonly on = this.events.on;
  /** Where the frame starts. No other frame of the window has this URL. */
  readonly url: string;
  /** The browser's id of the frame, which it keeps when it gets its process. */
  frameId: string | null = null;
  /** What the page finds before its own scripts run. */
  readonly script: string | null = null;
  private readonly bridge: PageBridgeEnd | null = null;
  private readonly revoke: () => void = () => {};
  private bounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  private isGone = false;

  constructor(
    private readonly id: number,
    window: ShellWindow,
    private readonly page: ChromiumPage,
    { server, channels, reportError }: PageServices,
    private readonly content: ViewContent,
  ) {
    if ('gameUrl' in content) this.url = server.getLocalPageUrl(content.gameUrl, 'view');
    else {
      const { path, bridge: view } = content;
      const event = { sender: page, window, view: this };
      const granted = { channels: [view.request, view.event] };
      this.bridge = new PageBridgeEnd(viewOrigin, granted, channels, event, () => false, reportError);
      const access = server.grant(this.bridge);
      this.revoke = access.revoke;
      this.url = access.view + path;
      const settings = { origin: viewOrigin, bridge: access.bridge, view };
      this.script = `shellPage.installViewBridge(${JSON.stringify(settings)});`;
    }
    this.place();
  }

  /** The browser has given the frame its process. None of its scripts has run yet. */
  attach(frame: Conversation): void {
    frame.send('Inspector.enable', {}).catch(() => {});
    frame.on('Inspector.targetCrashed', () => this.fail('Its process has ended.'));
    frame.on('Page.loadEventFired', () => this.events.emit('did-finish-load'));
    // That removes the watcher's listeners, too: the page could then take the keyboard unnoticed.
    frame.on('Page.documentOpened', () => this.fail('It has replaced its document.'));
    frame.on('Page.frameStartedNavigating', (navigation) => {
      if (navigation.frameId === this.frameId && !isSamePage(navigation.url, this.url))
        this.fail('It wanted to show another page.');
    });
  }

  setBounds(bounds: Rectangle): void {
    this.bounds = bounds;
    this.place();
  }

  getBounds(): Rectangle {
    return this.bounds;
  }

  focus(): void {
    this.place(true);
  }

  send(channel: string, ...args: unknown[]): void {
    if (!this.isGone) this.bridge?.send(channel, args);
  }

  isDestroyed(): boolean {
    return this.isGone;
  }

  destroy(): void {
    if (this.isGone) return;
    this.isGone = true;
    this.revoke();
    this.bridge?.close();
    this.page.removeView(this);
    this.page.tellWatchers(`setShellView(${this.id}, null)`);
  }

  private fail(reason: string): void {
    if (this.isGone) return;
    this.destroy();
    this.events.emit('failed', reason);
  }

  private place(hasFocus = false): void {
    if (this.isGone) return;
    const { x: left, y: top, width, height } = this.bounds;
    const view: EmbeddedView = {
      url: this.url,
      title: this.content.title,
      left,
      top,
      width,
      height,
      hasFocus,
    };
    this.page.tellWatchers(`setShellView(${this.id}, ${JSON.stringify(view)})`);
  }
}

const withoutQuery = (url: string): string => url.replace(/[?#].*$/s, '');
const isSamePage = (url: string, other: string): boolean => withoutQuery(url) === withoutQuery(other);
