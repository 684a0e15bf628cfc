/** What the panel's page and its host tell each other. The page imports these types, and no code of the main process. */

import type { ApiService, ConnectChoice, ConnectionSummary, ModelChoice } from '../aiProviders/Providers';
import type { PanelTheme } from '../channels';
import type {
  ConversationTurn,
  DesignProgress,
  EditChange,
  EditResult,
  GameResult,
  SceneLayout,
  TurnResult,
} from './games/Games';

/** The global `creator`, the page's only way out. */
export interface CreatorBridge {
  /** Rejects only if the host has failed in a way that it can't describe. */
  call<Name extends keyof PanelActions>(
    action: Name,
    ...data: Parameters<PanelActions[Name]>
  ): Promise<ReturnType<PanelActions[Name]>>;
  listen(callback: (progress: PanelProgress) => void): void;
}

/** The result of a request, of which one runs at a time: "cancel" ends it. */
export type Reply<Result> = (Result & NoFailure) | PanelFailure | { cancelled: true; error?: undefined };

interface NoFailure {
  error?: undefined;
  cancelled?: undefined;
}

export interface PanelFailure {
  /** For the user. */
  error: string;
  /** The user has to choose or to sign in to a provider first. */
  reconnect?: boolean;
  cancelled?: undefined;
}

export interface PanelActions {
  // These are answered at any time.
  info(): PanelInfo;
  /** As "info", after asking the editor for its project, unless a request is running. */
  sync(): PanelInfo;
  close(): void;
  /** The place of the game's preview, in the page. */
  bounds(box: PreviewBox): void;
  /** Starts a preview of the open project: "running" is reported when it is shown. */
  play(): void;
  stop(): void;
  /** Opens the page where users get a key for the service. */
  keys(service: string): void;
  /** Opens the provider's sign-in page again. */
  reopen(): void;
  cancel(): void;

  // Requests
  connect(choice: ConnectChoice): Reply<ConnectionSummary>;
  activate(choice: ModelChoice): Reply<ConnectionSummary>;
  /** Drops the connection that hasn't been activated. */
  back(): Reply<object>;
  forget(): Reply<object>;
  design(request: { idea: string; online: boolean }): Reply<TurnResult & Partial<OpenedVersion>>;
  adjust(change: EditChange): Reply<EditResult>;
  discard(): Reply<object>;
  search(request: { query: string; online: boolean }): Reply<TurnResult>;
  /** Uses the search result with this index for an object of the project, or for a role of the designed game. */
  pick(choice: { index: number; target: string }): Reply<EditResult | GameResult>;
  /** Writes the designed game, or the edited copy, and has the editor open it. */
  create(): Reply<{ saved: string }>;
  /** What waits to be written, for a panel that was closed meanwhile. Null if nothing does. */
  review(): Reply<EditResult | GameResult> | null;
  /** Drops what waits to be written, else has the editor open the version before the last change. */
  undo(): Reply<OpenedVersion>;
  redo(): Reply<OpenedVersion>;
}

export interface OpenedVersion {
  answer: string;
  opened: boolean;
}

export interface PreviewBox {
  x: number;
  y: number;
  w: number;
  h: number;
  /** The user has started the game to play it now. */
  hasFocus?: boolean;
}

export interface PanelInfo {
  layout: SceneLayout | null;
  /** The editor shows the project that this panel has written. */
  currentVersion: boolean;
  /** By id, in the order in which they are listed. */
  services: Record<string, ApiService>;
  account: ConnectionSummary | null;
  /** There was one when the program was used the last time. */
  isConnectionLost: boolean;
  canRemember: boolean;
  /** The name of the open project. */
  project?: string;
  /** Changes when a new conversation begins, about another project. */
  conversation: number;
  history: ConversationTurn[];
  /** A designed game or an edit waits to be written. */
  hasDraft: boolean;
  /** There is a version before the last change, or after it. */
  canUndo: boolean;
  canRedo: boolean;
  /** The open project can be edited from the panel. */
  editable: boolean;
  /** The names of the objects that can get another sprite. */
  targets: string[];
  theme: PanelTheme | null;
}

/** Sent at any time; a message changes only what it names. */
export interface PanelProgress extends DesignProgress {
  /** While a provider is being connected. */
  status?: string;
  canReopen?: boolean;
  /** A game plays in the preview's box, or has stopped. */
  running?: boolean;
  layout?: SceneLayout | null;
  /** The user has chosen another one. */
  theme?: PanelTheme;
  /** The editor has opened or closed a project: "sync" tells which one is open now. */
  projectChanged?: boolean;
}
