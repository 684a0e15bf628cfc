import type { CreatorBridge, PanelInfo } from '../../creatorPanel/PanelPage';
import type { ConnectionSummary } from '../../creatorPanel/providers/Providers';

/** The element of `index.html` with this id. */
export const get = <Kind extends HTMLElement = HTMLElement>(id: string): Kind =>
  document.getElementById(id) as Kind;

export const getMessage = (error: unknown): string =>
  (error instanceof Error && error.message) || 'Please try again.';

/** What the parts of the page share. */
export class Page {
  /** Null until the host has replied for the first time. */
  info: PanelInfo | null = null;
  /** The active connection. */
  account: ConnectionSummary | null = null;
  /** A request of the conversation is running. */
  isBusy = false;
  /** A provider is being connected or chosen. */
  isSettingUp = false;

  constructor(readonly creator: CreatorBridge) {}

  get section(): string {
    return document.body.dataset['section'] ?? '';
  }

  show(section: 'setup' | 'library' | 'chat'): void {
    document.body.dataset['section'] = section;
  }
}
