import { BasePreviewDebuggerServer } from '@editor/preview/BasePreviewDebuggerServer';
import type { DebuggerId, PreviewDebuggerMessage } from '@editor/preview/PreviewDebuggerServer';

/** In milliseconds. No event says that another window was closed. */
const pollInterval = 1000;

/** Previews are popups of the editor's origin, and talk through `postMessage`. */
class BrowserPreviewDebuggerServer extends BasePreviewDebuggerServer {
  private readonly previewWindows = new Map<DebuggerId, Window>();
  private nextWindowNumber = 0;
  private poll: ReturnType<typeof setInterval> | undefined;

  async startServer({ origin }: { origin: string }): Promise<void> {
    if (this.state === 'started') return;
    this.origin = origin;
    this.listenToWindows();
    this.setState('started');
  }

  /** The connection counts as open at once, before the game has loaded. */
  registerPreviewWindow(previewWindow: Window): DebuggerId {
    const knownId = this.findIdOfWindow(previewWindow);
    if (knownId) return knownId;
    const id = `preview-window-${this.nextWindowNumber++}`;
    this.previewWindows.set(id, previewWindow);
    this.poll ??= setInterval(() => this.forgetClosedWindows(), pollInterval);
    this.addPreview(id);
    return id;
  }

  focusPreviewWindow(id: DebuggerId): void {
    this.previewWindows.get(id)?.focus();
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
    this.previewWindows.get(id)?.postMessage(message, this.origin);
  }

  protected disconnectPreviews(): void {
    for (const previewWindow of this.previewWindows.values()) previewWindow.close();
    this.previewWindows.clear();
  }
}

/** The one of this tab. */
export const browserPreviewDebuggerServer = new BrowserPreviewDebuggerServer();
