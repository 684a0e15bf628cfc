/*
 * Connects the editor with its running games and keeps track of which are there. Outgoing messages
 * are routed by id: the two frames get theirs through `postMessage`, all other ids go to the
 * subclass. Incoming text passes through `handleText` to `handleMessage`, which settles a waiting
 * request and then tells the registered callbacks. Subclasses start the window listener, report
 * their previews with `addPreview` and `removePreview`, and change the state through `setState`.
 */
import {
  type DebuggerId,
  embeddedGameFrameDebuggerId,
  gameplayTestFrameDebuggerId,
  type PreviewDebuggerMessage,
  type PreviewDebuggerServer,
  type PreviewDebuggerServerCallbacks,
  type PreviewDebuggerServerState,
} from './PreviewDebuggerServer';

/** In milliseconds. */
const defaultAnswerTimeout = 1000;

/**
 * What the servers of both variants share: requests, callbacks, and the games in iframes, which use `postMessage`. A
 * subclass connects the previews that have windows of their own.
 */
export abstract class BasePreviewDebuggerServer implements PreviewDebuggerServer {
  protected state: PreviewDebuggerServerState = 'stopped';
  private callbacks: PreviewDebuggerServerCallbacks[] = [];
  private previewIds: DebuggerId[] = [];
  /**
   * Requests without a response yet, by message id. An entry leaves with the first response, at
   * its timeout, or when all connections are closed.
   */
  private readonly waiting = new Map<number, (answer: PreviewDebuggerMessage) => void>();
  private nextMessageId = 1;
  /**
   * Counts as a connection only while `isReady`, unlike the gameplay test frame, which counts from
   * its registration.
   */
  private embeddedGameFrame: { window: Window; isReady: boolean } | null = null;
  private gameplayTestFrame: Window | null = null;
  private isListening = false;
  /** The only origin that games in windows and frames may have. */
  protected origin = '*';

  getServerState = (): PreviewDebuggerServerState => this.state;

  abstract startServer(): Promise<void>;
  protected abstract sendToPreview(id: DebuggerId, message: PreviewDebuggerMessage): void;
  protected abstract disconnectPreviews(): void;

  // --- Messages

  sendMessage(id: DebuggerId, message: PreviewDebuggerMessage): void {
    if (id === embeddedGameFrameDebuggerId) this.sendToEmbeddedGameFrame(message);
    else if (id === gameplayTestFrameDebuggerId) {
      if (this.gameplayTestFrame) this.post(this.gameplayTestFrame, message);
      else console.error('Cannot send message to the gameplay test frame as it is not registered.');
    } else this.sendToPreview(id, message);
  }

  /** Sends a message to a game in a window or a frame. */
  protected post(gameWindow: Window, message: PreviewDebuggerMessage): void {
    gameWindow.postMessage(message, this.origin);
  }

  private sendToEmbeddedGameFrame(message: PreviewDebuggerMessage): void {
    if (this.embeddedGameFrame) {
      // Taken out first, because the callbacks told of the closing below could unregister the
      // frame. After a hard reload, the frame has to be set ready again before it counts as
      // connected.
      const { window } = this.embeddedGameFrame;
      if (message.command === 'hardReload') this.setEmbeddedGameFrameReady(false);
      this.post(window, message);
    } else console.error('Cannot send message to the embedded game frame as it is not registered.');
  }

  sendMessageWithResponse(
    message: PreviewDebuggerMessage,
    { timeoutMs = defaultAnswerTimeout }: { timeoutMs?: number } = {},
  ): Promise<PreviewDebuggerMessage> {
    const messageId = this.nextMessageId++;
    return new Promise((resolve, reject) => {
      // Still runs after `closeAllConnections` has emptied `waiting`, so a request pending at that
      // time rejects instead of hanging.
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
      // Sent only after the entry is in `waiting`, so that even an immediate response finds it.
      // Every game gets the same id: if two answer message 7, the first resolves the promise and
      // the second is logged as discarded. With no game connected, the promise rejects at the
      // timeout.
      for (const id of this.getExistingDebuggerIds()) this.sendMessage(id, { ...message, messageId });
    });
  }

  protected listenToWindows(): void {
    // Subclasses may call this repeatedly; a second listener would handle each message twice.
    if (this.isListening) return;
    this.isListening = true;
    window.addEventListener('message', ({ source, origin, data }) => {
      if (typeof data !== 'string') return;
      // A message can have a null source. Without this check, null would equal an unregistered
      // `gameplayTestFrame` and pass for it.
      const id = source && (this.origin === '*' || origin === this.origin) && this.findIdOfWindow(source);
      if (id) this.handleText(id, data, 'Error while parsing messages coming from a preview:');
    });
  }

  protected findIdOfWindow(source: MessageEventSource): DebuggerId | undefined {
    if (source === this.embeddedGameFrame?.window) return embeddedGameFrameDebuggerId;
    return source === this.gameplayTestFrame ? gameplayTestFrameDebuggerId : undefined;
  }

  protected handleText(id: DebuggerId, text: string, failureMessage: string): void {
    // Also catches what callbacks throw while they handle the message, which is then logged under
    // the same failure text.
    try {
      this.handleMessage(id, JSON.parse(text));
    } catch (error) {
      console.error(failureMessage, error);
    }
  }

  private handleMessage(id: DebuggerId, parsedMessage: PreviewDebuggerMessage): void {
    const { messageId } = parsedMessage;
    // Only numeric ids are looked up, as those come from `sendMessageWithResponse`. Messages with
    // string ids go straight to the callbacks.
    if (typeof messageId === 'number') {
      const resolve = this.waiting.get(messageId);
      this.waiting.delete(messageId);
      if (resolve) resolve(parsedMessage);
      else console.warn(`Discarding response for messageId=${messageId} - already handled or invalid id.`);
    }
    // Responses are passed on too, even those that nobody waits for any more.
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
  /**
   * A copy, so callers can't change the list kept here.
   */
  getExistingPreviewDebuggerIds = (): DebuggerId[] => [...this.previewIds];

  registerCallbacks(callbacks: PreviewDebuggerServerCallbacks): () => void {
    // Replaces the array instead of changing it, so callbacks can be added or removed while `tell`
    // goes through the old one.
    this.callbacks = [...this.callbacks, callbacks];
    return () => {
      this.callbacks = this.callbacks.filter((other) => other !== callbacks);
    };
  }

  protected addPreview(id: DebuggerId): void {
    this.previewIds.push(id);
    this.tellOpened(id);
  }

  protected removePreview(id: DebuggerId): void {
    // Makes a repeated removal harmless: the closing is told once.
    if (!this.previewIds.includes(id)) return;
    this.previewIds = this.previewIds.filter((other) => other !== id);
    this.tellClosed(id);
  }

  registerEmbeddedGameFrame(window: Window): boolean {
    if (this.embeddedGameFrame?.window === window) return false;
    if (this.embeddedGameFrame)
      console.info(
        'An embedded game frame window was already registered. It will be replaced by the new one.',
      );
    // Not announced yet. `setEmbeddedGameFrameReady` tells of the connection once the game in the
    // frame can answer.
    this.embeddedGameFrame = { window, isReady: false };
    return true;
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
    // Only a change is told, so repeated calls with the same value stay silent.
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
      // Cleared before telling, so the `debuggerIds` passed along no longer include it.
      this.gameplayTestFrame = null;
      this.tellClosed(gameplayTestFrameDebuggerId);
    } else
      console.info(
        'The gameplay test frame window to unregister is not the same as the one registered. Ignoring the unregistration.',
      );
  }

  closeAllConnections(): void {
    // The list is emptied before disconnecting. If a subclass calls `removePreview` while its
    // connections close, the id is no longer found, and each closing is told once, by the loop
    // below.
    const closed = this.previewIds;
    this.previewIds = [];
    this.waiting.clear();
    this.disconnectPreviews();
    for (const id of closed) this.tellClosed(id);
    if (this.embeddedGameFrame) this.unregisterEmbeddedGameFrame(this.embeddedGameFrame.window);
    if (this.gameplayTestFrame) this.unregisterGameplayTestFrame(this.gameplayTestFrame);
  }

  // --- Callbacks

  protected setState(state: PreviewDebuggerServerState): void {
    this.state = state;
    this.tell('onServerStateChanged');
  }
  private tellOpened(id: DebuggerId): void {
    this.tell('onConnectionOpened', { id, debuggerIds: this.getExistingDebuggerIds() });
  }
  private tellClosed(id: DebuggerId): void {
    this.tell('onConnectionClosed', { id, debuggerIds: this.getExistingDebuggerIds() });
  }
  protected tell<Name extends keyof PreviewDebuggerServerCallbacks>(
    name: Name,
    ...args: Parameters<NonNullable<PreviewDebuggerServerCallbacks[Name]>>
  ): void {
    // All callbacks are optional, so an object without this one is skipped. They run synchronously
    // in the order of registration, and one that throws keeps the later ones from being called.
    for (const callbacks of this.callbacks)
      (callbacks[name] as ((...args: unknown[]) => void) | undefined)?.(...args);
  }
}
