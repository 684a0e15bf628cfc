import type { ConnectionSummary } from '../../aiProviders/Providers';
import type { CreatorBridge, PanelInfo } from '../../creatorPanel/PanelPage';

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

  private awaitingFocus: HTMLElement | null = null;

  constructor(readonly creator: CreatorBridge) {
    window.addEventListener('focus', () => {
      this.awaitingFocus?.focus();
      this.awaitingFocus = null;
    });
  }

  get section(): string {
    return document.body.dataset['section'] ?? '';
  }

  show(section: 'setup' | 'library' | 'chat'): void {
    document.body.dataset['section'] = section;
  }

  /** For what wasn't just pressed here. While the user types elsewhere in the editor, it waits until they come back. */
  focus(element: HTMLElement): void {
    if (document.hasFocus()) element.focus();
    else this.awaitingFocus = element;
  }
}
