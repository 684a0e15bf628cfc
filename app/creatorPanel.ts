/**
 * The AI creator panel, docked in an editor window. Its page isn't built yet: editors are told that there is no panel,
 * and no preview is shown inside them.
 */
import type { ShellWindow } from '@shell/api';
import type { MainProcess } from './mainProcess';

export interface CreatorPanel {
  /** Shows a game inside the panel of an editor window. False when no panel waits for one. */
  showInlinePreview(editorWindow: ShellWindow, gameUrl: string): boolean;
}

export function registerCreatorPanel({ channels }: MainProcess): CreatorPanel {
  channels.handle('ai-create-game', () => false);
  // Only the panel's page may request these, and unsolicited responses are ignored.
  channels.handle('kelvaro-design', () => null);
  channels.on('kelvaro-chat-snapshot', () => {});
  return { showInlinePreview: () => false };
}
