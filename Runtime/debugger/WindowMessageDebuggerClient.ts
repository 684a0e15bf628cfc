import type { GamePage } from '../engine';
import { AbstractDebuggerClient } from './AbstractDebuggerClient';
import type { DebuggerMessage } from './messages';

const isMessage = (data: unknown): data is DebuggerMessage =>
  typeof data === 'object' && data !== null && typeof (data as DebuggerMessage).command === 'string';

/** Connects to the editor whose page has the game in an iframe, or opened its window. */
export class WindowMessageDebuggerClient extends AbstractDebuggerClient {
  private readonly editor: Window | null = window.opener ?? (window.parent === window ? null : window.parent);

  constructor(page: GamePage) {
    super(page);
    window.addEventListener('message', ({ data, source }) => {
      if (source === this.editor && isMessage(data)) this.receive(data);
    });
  }

  protected sendText(text: string): void {
    // The editor's page can have a different origin than the game: it identifies the game by its window.
    this.editor?.postMessage(text, '*');
  }
}
