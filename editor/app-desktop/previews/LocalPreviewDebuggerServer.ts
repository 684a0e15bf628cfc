import type { DebuggerServerAddress } from '@app/channels';
import {
  type DebuggerId,
  embeddedGameFrameDebuggerId,
  gameplayTestFrameDebuggerId,
  type PreviewDebuggerMessage,
  type PreviewDebuggerServer,
  type PreviewDebuggerServerCallbacks,
  type PreviewDebuggerServerState,
} from '@editor/preview/PreviewDebuggerServer';
import { optionalRequire } from '@foundation/optionalRequire';

/** In milliseconds. */
const startTimeout = 5000;
const defaultAnswerTimeout = 1000;

/**
 * Previews in their own windows talk through a server in the main process, as JSON strings. Games in iframes use
 * `postMessage`, and are sent objects.
 */
class LocalPreviewDebuggerServer implements PreviewDebuggerServer {
  private state: PreviewDebuggerServerState = 'stopped';
  private address: DebuggerServerAddress | null = null;
  private callbacks: PreviewDebuggerServerCallbacks[] = [];
  private previewIds: DebuggerId[] = [];
  private readonly waiting = new Map<number, (answer: PreviewDebuggerMessage) => void>();
  private nextMessageId = 1;
  private embeddedGameFrame: { window: Window; isReady: boolean } | null = null;
  private gameplayTestFrame: Window | null = null;
  private hearsFrames = false;

  getServerState = (): PreviewDebuggerServerState => this.state;
  /** Null until the server has started once. */
  getServerAddress = (): DebuggerServerAddress | null => this.address;

  async startServer(): Promise<void> {
    const channels = optionalRequire('channels');
    if (!channels) throw new Error('The debugger server is only there in the desktop application.');
    if (this.state === 'started') return;
    this.listenToFrames();
    this.address = null;
    for (const event of [
      'debugger-send-message-done',
      'debugger-error-received',
      'debugger-connection-closed',
      'debugger-connection-opened',
      'debugger-connection-errored',
      'debugger-start-server-done',
      'debugger-message-received',
    ] as const)
      channels.removeAllListeners(event);
    this.setState('starting');

    await new Promise<void>((resolve, reject) => {
      const timer = setTimeout(() => {
        if (this.state === 'starting') this.setState('stopped');
        reject(new Error('Debugger server not started or errored after 5s - aborting.'));
      }, startTimeout);
      channels.on('debugger-error-received', (error) => {
        clearTimeout(timer);
        this.setState('stopped');
        reject(error);
        this.tell('onErrorReceived', error);
      });
      channels.on('debugger-start-server-done', ({ address }) => {
        clearTimeout(timer);
        console.info('Local preview debugger started');
        this.address = address;
        this.setState('started');
        resolve();
      });
      channels.on('debugger-connection-opened', ({ id }) => {
        this.previewIds.push(id);
        this.tellOpened(id);
      });
      channels.on('debugger-connection-closed', ({ id }) => {
        if (!this.previewIds.includes(id)) return;
        this.previewIds = this.previewIds.filter((other) => other !== id);
        this.tellClosed(id);
      });
      channels.on('debugger-connection-errored', (failure) => this.tell('onConnectionErrored', failure));
      channels.on('debugger-message-received', ({ id, message }) =>
        this.handleText(id, message, 'Error while parsing message received from debugger client:'),
      );
      channels.send('debugger-start-server');
    });
  }

  // --- Messages

  sendMessage(id: DebuggerId, message: PreviewDebuggerMessage): void {
    if (id === embeddedGameFrameDebuggerId) this.sendToEmbeddedGameFrame(message);
    else if (id === gameplayTestFrameDebuggerId) {
      if (this.gameplayTestFrame) this.gameplayTestFrame.postMessage(message, '*');
      else console.error('Cannot send message to the gameplay test frame as it is not registered.');
    } else if (this.state === 'started')
      optionalRequire('channels')!.send('debugger-send-message', { id, message: JSON.stringify(message) });
    else console.error('Cannot send message when debugger server is not started.');
  }

  private sendToEmbeddedGameFrame(message: PreviewDebuggerMessage): void {
    if (this.embeddedGameFrame) {
      const { window } = this.embeddedGameFrame;
      if (message.command === 'hardReload') this.setEmbeddedGameFrameReady(false);
      window.postMessage(message, '*');
    } else console.error('Cannot send message to the embedded game frame as it is not registered.');
  }

  sendMessageWithResponse(
    message: PreviewDebuggerMessage,
    { timeoutMs = defaultAnswerTimeout }: { timeoutMs?: number } = {},
  ): Promise<PreviewDebuggerMessage> {
    const messageId = this.nextMessageId++;
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        this.waiting.delete(messageId);
        reject(
          new Error(
            `Timeout while waiting for response from the debugger(s) for message with id ${messageId}.`,
          ),
        );
      }, timeoutMs);
      this.waiting.set(messageId, (answer) => {
        clearTimeout(timer);
        resolve(answer);
      });
      for (const id of this.getExistingDebuggerIds()) this.sendMessage(id, { ...message, messageId });
    });
  }

  private listenToFrames(): void {
    if (this.hearsFrames) return;
    this.hearsFrames = true;
    window.addEventListener('message', ({ source, data }) => {
      if (!source) return;
      const isEmbeddedGame = source === this.embeddedGameFrame?.window;
      if (!isEmbeddedGame && source !== this.gameplayTestFrame) return;
      this.handleText(
        isEmbeddedGame ? embeddedGameFrameDebuggerId : gameplayTestFrameDebuggerId,
        data,
        'Error while parsing a message received from an embedded frame:',
      );
    });
  }

  private handleText(id: DebuggerId, text: string, failureMessage: string): void {
    try {
      this.handleMessage(id, JSON.parse(text));
    } catch (error) {
      console.error(failureMessage, error);
    }
  }

  private handleMessage(id: DebuggerId, parsedMessage: PreviewDebuggerMessage): void {
    const { messageId } = parsedMessage;
    if (typeof messageId === 'number') {
      const resolve = this.waiting.get(messageId);
      this.waiting.delete(messageId);
      if (resolve) resolve(parsedMessage);
      else console.warn(`Discarding response for messageId=${messageId} - already handled or invalid id.`);
    }
    this.tell('onHandleParsedMessage', { id, parsedMessage });
  }

  // --- Connections

  getExistingDebuggerIds = (): DebuggerId[] => [
    ...this.getExistingEmbeddedGameFrameDebuggerIds(),
    ...(this.gameplayTestFrame ? [gameplayTestFrameDebuggerId] : []),
    ...this.previewIds,
  ];
  getExistingEmbeddedGameFrameDebuggerIds = (): DebuggerId[] =>
    this.embeddedGameFrame?.isReady ? [embeddedGameFrameDebuggerId] : [];
  getExistingPreviewDebuggerIds = (): DebuggerId[] => [...this.previewIds];

  registerCallbacks(callbacks: PreviewDebuggerServerCallbacks): () => void {
    this.callbacks = [...this.callbacks, callbacks];
    return () => {
      this.callbacks = this.callbacks.filter((other) => other !== callbacks);
    };
  }

  registerEmbeddedGameFrame(window: Window): void {
    if (this.embeddedGameFrame?.window === window) return;
    if (this.embeddedGameFrame)
      console.info(
        'An embedded game frame window was already registered. It will be replaced by the new one.',
      );
    this.embeddedGameFrame = { window, isReady: false };
  }

  unregisterEmbeddedGameFrame(window: Window): void {
    if (this.embeddedGameFrame?.window === window) {
      this.embeddedGameFrame = null;
      this.tellClosed(embeddedGameFrameDebuggerId);
    } else if (this.embeddedGameFrame)
      console.info(
        'The embedded game frame window to unregister is not the same as the one registered. Ignoring the unregistration.',
      );
  }

  setEmbeddedGameFrameReady(isReady: boolean): void {
    if (!this.embeddedGameFrame || this.embeddedGameFrame.isReady === isReady) return;
    this.embeddedGameFrame.isReady = isReady;
    if (isReady) this.tellOpened(embeddedGameFrameDebuggerId);
    else this.tellClosed(embeddedGameFrameDebuggerId);
  }

  registerGameplayTestFrame(window: Window): void {
    if (this.gameplayTestFrame === window) return;
    if (this.gameplayTestFrame)
      console.warn(
        'A gameplay test frame window was already registered. It will be replaced by the new one.',
      );
    this.gameplayTestFrame = window;
    this.tellOpened(gameplayTestFrameDebuggerId);
  }

  unregisterGameplayTestFrame(window: Window): void {
    if (this.gameplayTestFrame === window) {
      this.gameplayTestFrame = null;
      this.tellClosed(gameplayTestFrameDebuggerId);
    } else
      console.info(
        'The gameplay test frame window to unregister is not the same as the one registered. Ignoring the unregistration.',
      );
  }

  closeAllConnections(): void {
    const closed = this.previewIds;
    this.previewIds = [];
    this.waiting.clear();
    if (closed.length > 0) optionalRequire('channels')!.send('debugger-close-all-connections');
    for (const id of closed) this.tellClosed(id);
    if (this.embeddedGameFrame) this.unregisterEmbeddedGameFrame(this.embeddedGameFrame.window);
    if (this.gameplayTestFrame) this.unregisterGameplayTestFrame(this.gameplayTestFrame);
  }

  // --- Callbacks

  private setState(state: PreviewDebuggerServerState): void {
    this.state = state;
    this.tell('onServerStateChanged');
  }
  private tellOpened(id: DebuggerId): void {
    this.tell('onConnectionOpened', { id, debuggerIds: this.getExistingDebuggerIds() });
  }
  private tellClosed(id: DebuggerId): void {
    this.tell('onConnectionClosed', { id, debuggerIds: this.getExistingDebuggerIds() });
  }
  private tell<Name extends keyof PreviewDebuggerServerCallbacks>(
    name: Name,
    ...args: Parameters<NonNullable<PreviewDebuggerServerCallbacks[Name]>>
  ): void {
    for (const callbacks of this.callbacks)
      (callbacks[name] as ((...args: unknown[]) => void) | undefined)?.(...args);
  }
}

/** The one of this window. */
export const localPreviewDebuggerServer = new LocalPreviewDebuggerServer();
