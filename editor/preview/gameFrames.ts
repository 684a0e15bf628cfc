/** The iframe of the in-game editor is registered here when it mounts. */
import type { InGameEdition } from './inGameEdition/InGameEdition';

/**
 * A game in a frame may neither navigate the editor's window, nor open windows or download files. Its own origin keeps
 * it from the editor's page.
 */
export const gameFrameSandbox = 'allow-scripts allow-same-origin allow-forms allow-pointer-lock';

export const gameFrames: {
  /** Where scenes are edited inside of the running game. */
  embeddedGameFrame: InGameEdition | null;
} = { embeddedGameFrame: null };

export function setEmbeddedGameFramePreviewLocation(options: { previewIndexHtmlLocation: string }): void {
  if (!gameFrames.embeddedGameFrame) throw new Error('No EmbeddedGameFrame registered.');
  gameFrames.embeddedGameFrame.setPreviewLocation(options.previewIndexHtmlLocation);
}
