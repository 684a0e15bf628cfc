import type { Rectangle, ShellView, ShellWindow } from '@shell/api';
import type { Log } from '../log';
import { sendEvent } from '../mainChannels';
import { clipToPanel } from './panelBounds';

/** How long after "play" the editor's next preview is shown in the panel. */
const launchTime = 25_000;

/** The preview that a panel shows over its own page, in place of a window. */
export class InlinePreview {
  private game: ShellView | null = null;
  /** Where the page has room for it. */
  private box: unknown = null;
  private launchUntil = 0;

  constructor(
    private readonly window: ShellWindow,
    private readonly getPanel: () => Rectangle,
    private readonly onRunning: (running: boolean) => void,
    private readonly log: Log,
  ) {}

  /** Asks the editor for a preview, which `show` then takes. */
  play(): void {
    this.stop();
    this.launchUntil = Date.now() + launchTime;
    sendEvent(this.window.webContents, 'kelvaro-chat-play');
  }

  isWaiting(): boolean {
    return Date.now() <= this.launchUntil;
  }

  /** False when this preview wasn't asked for here. */
  show(gameUrl: string): boolean {
    if (!this.isWaiting() || !gameUrl.startsWith('file://')) return false;
    this.stop();
    const game = this.window.addView({ title: 'Game Preview', gameUrl });
    this.game = game;
    game.on('failed', (reason) => {
      this.log.warn(`The game in the creator panel has ended: ${reason}`);
      if (this.game === game) this.stop();
    });
    this.place();
    this.onRunning(true);
    return true;
  }

  setBox(box: unknown): void {
    this.box = box;
    this.place();
    if ((box as { hasFocus?: unknown } | null)?.hasFocus === true) this.game?.focus();
  }

  place(): void {
    this.game?.setBounds(clipToPanel(this.box, this.getPanel()));
  }

  stop(): void {
    this.launchUntil = 0;
    if (!this.game) return;
    this.game.destroy();
    this.game = null;
    if (!this.window.isDestroyed()) sendEvent(this.window.webContents, 'preview-window-closed');
    this.onRunning(false);
  }
}
