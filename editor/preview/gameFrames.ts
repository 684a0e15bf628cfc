/** The iframe of the in-game editor is registered here when it mounts. */
import type { InGameEdition } from './inGameEdition/InGameEdition';

export const gameFrames: {
  /** Where scenes are edited inside of the running game. */
  embeddedGameFrame: InGameEdition | null;
} = { embeddedGameFrame: null };

export function setEmbeddedGameFramePreviewLocation(options: { previewIndexHtmlLocation: string }): void {
  if (!gameFrames.embeddedGameFrame) throw new Error('No EmbeddedGameFrame registered.');
  gameFrames.embeddedGameFrame.setPreviewLocation(options.previewIndexHtmlLocation);
}
