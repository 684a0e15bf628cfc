/** A message between the editor and a running game. A response carries the `messageId` of its request. */
export interface PreviewDebuggerMessage {
  command: string;
  payload?: unknown;
  /** Numbers come from `sendMessageWithResponse`, strings from the runner of gameplay tests. */
  messageId?: number | string;
  /** The scene editor that a message of the in-game editor concerns. */
  editorId?: string;
  /** For "set" and "call", the keys that lead from the game to a field or a method. */
  path?: readonly string[];
  newValue?: unknown;
  args?: readonly unknown[];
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
  startServer(): Promise<void>;
  getServerState(): PreviewDebuggerServerState;
  sendMessage(id: DebuggerId, message: PreviewDebuggerMessage): void;
  /** Sends a request to every game; the first response wins. */
  sendMessageWithResponse(
    message: PreviewDebuggerMessage,
    options?: { timeoutMs?: number },
  ): Promise<PreviewDebuggerMessage>;
  getExistingDebuggerIds(): DebuggerId[];
  getExistingEmbeddedGameFrameDebuggerIds(): DebuggerId[];
  getExistingPreviewDebuggerIds(): DebuggerId[];
  /** Returns a function that unregisters the callbacks. */
  registerCallbacks(callbacks: PreviewDebuggerServerCallbacks): () => void;
  /** Returns whether it wasn't registered. */
  registerEmbeddedGameFrame(window: Window): boolean;
  unregisterEmbeddedGameFrame(window: Window): void;
  setEmbeddedGameFrameReady(ready: boolean): void;
  registerGameplayTestFrame(window: Window): void;
  unregisterGameplayTestFrame(window: Window): void;
  closeAllConnections(): void;
}
