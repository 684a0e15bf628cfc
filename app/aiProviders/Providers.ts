import type { AiProviderState, ChatCompletion, ChatCompletionRequest } from '../channels';
import type { DesignProgress } from '../creatorPanel/games/Games';

/** An assistant tool on this computer, with its own sign-in, or a web API with the user's key. */
export type ProviderName = 'codex' | 'claude' | 'agy' | 'api';

/** A service that speaks the Chat Completions protocol. */
export interface ApiService {
  title: string;
  /** The base URL; absent where users type their own. */
  endpoint?: string;
  /** The page where users get a key. */
  keys?: string;
}

/** What a page says about the provider that its user has chosen. */
export type ConnectChoice =
  | { provider: Exclude<ProviderName, 'api'> }
  | { provider: 'api'; service: string; endpoint: string; key: string };

export interface ModelChoice {
  model: string;
  stream: boolean;
  remember: boolean;
}

/** It holds the user's key, so it never leaves the main process: pages get its `ConnectionSummary`. */
export interface ProviderConnection {
  provider: ProviderName;
  /** These three only for an API. */
  service?: string;
  /** The URL of the chat completions. */
  endpoint?: string;
  key?: string;
  /** An empty id stands for the account's default model. */
  models: string[];
  /** The rest is missing until a model is chosen. */
  model?: string;
  stream?: boolean;
  remember?: boolean;
}

export interface ConnectionSummary extends Partial<ModelChoice> {
  provider: ProviderName;
  service?: string;
  host?: string;
  models: string[];
}

/** How connecting goes on. */
export interface ConnectListener {
  onStatus(text: string): void;
  /** The provider's sign-in page, as soon as it is known; null when the sign-in has ended. */
  onPage(url: string | null): void;
}

/**
 * The AI providers of the user. There is one active connection for the whole run of the program, for the panels of all
 * windows and for the assistant's chat. What fails throws an error whose message is for the user.
 */
export interface Providers {
  readonly services: Readonly<Record<string, ApiService>>;
  /** Whether a key can be stored encrypted on this computer. */
  readonly canRemember: boolean;
  /** The active connection. The first call loads the one that was remembered. */
  getAccount(): ProviderConnection | null;
  getState(): AiProviderState;
  connect(choice: ConnectChoice, signal: AbortSignal, listener: ConnectListener): Promise<ProviderConnection>;
  /** Makes a connection the active one, and remembers it if the choice says so. */
  activate(candidate: ProviderConnection | null, choice: ModelChoice): ProviderConnection;
  forget(): void;
  /** False when the sign-in of a tool has ended. Codex finds that out when it is asked, and an API has none. */
  signedIn(provider: ProviderName, signal: AbortSignal): Promise<boolean>;
  describe(connection: ProviderConnection | null): ConnectionSummary | null;
  /** Whether a prompt isn't too long for the connection: systems limit the arguments of tools. */
  fits(connection: ProviderConnection, prompt: string): boolean;
  /** Has the connection's model answer a prompt. Progress is reported while the answer streams. */
  ask(
    connection: ProviderConnection,
    prompt: string,
    signal: AbortSignal,
    onProgress: (progress: DesignProgress) => void,
  ): Promise<string>;
}

/** What the assistant's chat needs of them. */
export interface ChatProvider {
  getAccount(): ProviderConnection | null;
  getState(): AiProviderState;
  /** Calls the listener whenever a provider was connected or forgotten. */
  onChanged(listener: () => void): void;
  /** Has the active connection write the next message of a chat with tools. Never rejects. */
  complete(request: ChatCompletionRequest, signal: AbortSignal): Promise<ChatCompletion>;
}
