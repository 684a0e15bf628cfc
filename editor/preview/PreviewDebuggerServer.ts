/** What travels between the editor and a running game. An answer carries the `messageId` of its request. */
export interface PreviewDebuggerMessage {
  command: string;
  payload?: unknown;
  messageId?: number;
}

export type PreviewDebuggerServerState = 'stopped' | 'starting' | 'started';

/** Names one connection: a preview window, or one of the two frames below. */
export type DebuggerId = string;

export const embeddedGameFrameDebuggerId: DebuggerId = 'embedded-game-frame';
export const gameplayTestFrameDebuggerId: DebuggerId = 'gameplay-test-frame';

export interface PreviewDebuggerServerCallbacks {
  onErrorReceived?(error: Error): void;
  onServerStateChanged?(): void;
  /** `debuggerIds` are those that exist after the change. */
  onConnectionOpened?(connection: { id: DebuggerId; debuggerIds: DebuggerId[] }): void;
  onConnectionClosed?(connection: { id: DebuggerId; debuggerIds: DebuggerId[] }): void;
  onConnectionErrored?(connection: { id: DebuggerId; errorMessage: string }): void;
  onHandleParsedMessage?(message: { id: DebuggerId; parsedMessage: PreviewDebuggerMessage }): void;
}

/** The hub through which the editor talks to every running game. One for each editor window. */
export interface PreviewDebuggerServer {
  /** Only messages of pages of this origin are heard, where the messages are those of windows. */
  startServer(options: { origin: string }): Promise<void>;
  getServerState(): PreviewDebuggerServerState;
  sendMessage(id: DebuggerId, message: PreviewDebuggerMessage): void;
  /** Asks every game; the first answer counts. */
  sendMessageWithResponse(
    message: PreviewDebuggerMessage,
    options?: { timeoutMs?: number },
  ): Promise<PreviewDebuggerMessage>;
  getExistingDebuggerIds(): DebuggerId[];
  getExistingEmbeddedGameFrameDebuggerIds(): DebuggerId[];
  getExistingPreviewDebuggerIds(): DebuggerId[];
  /** The answer takes the callbacks away again. */
  registerCallbacks(callbacks: PreviewDebuggerServerCallbacks): () => void;
  registerEmbeddedGameFrame(window: Window): void;
  unregisterEmbeddedGameFrame(window: Window): void;
  setEmbeddedGameFrameReady(ready: boolean): void;
  registerGameplayTestFrame(window: Window): void;
  unregisterGameplayTestFrame(window: Window): void;
  closeAllConnections(): void;
}
