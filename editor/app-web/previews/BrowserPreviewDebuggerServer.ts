import { BasePreviewDebuggerServer } from '@editor/preview/BasePreviewDebuggerServer';
import {
  type DebuggerId,
  embeddedGameFrameDebuggerId,
  gameplayTestFrameDebuggerId,
  type PreviewDebuggerMessage,
} from '@editor/preview/PreviewDebuggerServer';
import { connectGamePage, type GamePageKind, isGamePage } from './gamePages';

/** In milliseconds. No event says that another window was closed, or its page reloaded. */
const pollInterval = 1000;

/** The service worker gives games an opaque origin, which is written like this. */
const gamesOrigin = 'null';

const frameKinds: Record<DebuggerId, GamePageKind> = {
  [embeddedGameFrameDebuggerId]: 'in-game-editor-preview',
  [gameplayTestFrameDebuggerId]: 'gameplay-test-preview',
};

/** Games run in popups and frames. They talk through `postMessage`, and hear the editor through a port of their page. */
class BrowserPreviewDebuggerServer extends BasePreviewDebuggerServer {
  private readonly previewWindows = new Map<DebuggerId, Window>();
  private nextWindowNumber = 0;
  private poll: ReturnType<typeof setInterval> | undefined;
  private readonly ports = new WeakMap<MessageEventSource, MessagePort>();
  protected override origin = gamesOrigin;

  async startServer(): Promise<void> {
    if (this.state === 'started') return;
    this.listenToWindows();
    window.addEventListener('message', this.onMessage);
    this.setState('started');
  }

  /** Each page of a game sends a port when it starts. */
  private readonly onMessage = ({ source, origin, data, ports: [port] }: MessageEvent): void => {
    if (!port || !source || origin !== gamesOrigin || !isGamePage(data)) return;
    const id = this.findIdOfWindow(source);
    if (!id) return;
    this.ports.set(source, port);
    connectGamePage(frameKinds[id] ?? 'preview', port);
  };

  /** The connection counts as open at once, before the game has loaded. */
  registerPreviewWindow(previewWindow: Window): DebuggerId {
    const knownId = this.findIdOfWindow(previewWindow);
    if (knownId) return knownId;
    const id = `preview-window-${this.nextWindowNumber++}`;
    this.previewWindows.set(id, previewWindow);
    this.poll ??= setInterval(() => this.lookAfterWindows(), pollInterval);
    this.addPreview(id);
    return id;
  }

  focusPreviewWindow(id: DebuggerId): void {
    this.previewWindows.get(id)?.focus();
  }

  private lookAfterWindows(): void {
    this.forgetClosedWindows();
    // A page that was reloaded no longer knows this one.
    for (const previewWindow of this.previewWindows.values())
      previewWindow.postMessage('offer connection', '*');
  }

  forgetClosedWindows(): void {
    for (const [id, { closed }] of this.previewWindows)
      if (closed) {
        this.previewWindows.delete(id);
        this.removePreview(id);
      }
    if (this.previewWindows.size > 0) return;
    clearInterval(this.poll);
    this.poll = undefined;
  }

  protected override findIdOfWindow(source: MessageEventSource): DebuggerId | undefined {
    return (
      super.findIdOfWindow(source) ?? [...this.previewWindows].find(([, other]) => other === source)?.[0]
    );
  }

  protected sendToPreview(id: DebuggerId, message: PreviewDebuggerMessage): void {
    const previewWindow = this.previewWindows.get(id);
    if (previewWindow) this.post(previewWindow, message);
  }

  protected override post(gameWindow: Window, message: PreviewDebuggerMessage): void {
    this.ports.get(gameWindow)?.postMessage({ kind: 'debugger', message });
  }

  protected disconnectPreviews(): void {
    for (const previewWindow of this.previewWindows.values()) previewWindow.close();
    this.previewWindows.clear();
  }
}

/** The one of this tab. */
export const browserPreviewDebuggerServer = new BrowserPreviewDebuggerServer();
