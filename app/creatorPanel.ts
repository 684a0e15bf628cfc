/**
 * The AI creator panel, docked in an editor window. Its page isn't built yet: requests for the panel get an error, and
 * no preview is shown inside the editor.
 */
import type { ShellWindow } from '@shell/api';
import type { MainProcess } from './mainProcess';
import { ProductConfig } from './ProductConfig';

export interface CreatorPanel {
  /** Shows a game inside the panel of an editor window. False when no panel waits for one. */
  showInlinePreview(editorWindow: ShellWindow, gameUrl: string): boolean;
}

export function registerCreatorPanel({ shell, channels, mainWindows }: MainProcess): CreatorPanel {
  channels.handle('ai-create-game', async ({ window }) => {
    if (!mainWindows.has(window)) return;
    const message = `The AI game creator is not a part of this version of ${ProductConfig.productName}.`;
    await shell.dialog.showMessageBox(window, { type: 'info', message });
  });
  // Only the panel's page may request these, and unsolicited responses are ignored.
  channels.handle('kelvaro-design', () => null);
  channels.on('kelvaro-chat-snapshot', () => {});
  return { showInlinePreview: () => false };
}
