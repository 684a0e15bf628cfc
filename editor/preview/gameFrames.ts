/** The iframes in which games run inside the editor. Each is registered here when it mounts. */
import type { InGameEdition } from './inGameEdition/InGameEdition';

export interface GameplayTestFrameOptions {
  previewIndexHtmlLocation: string;
  gameResolution: { width: number; height: number };
}

export interface GameplayTestFrameHandle {
  load(options: GameplayTestFrameOptions): void;
}

export const gameFrames: {
  /** Where scenes are edited inside of the running game. */
  embeddedGameFrame: InGameEdition | null;
  gameplayTestFrame: GameplayTestFrameHandle | null;
} = { embeddedGameFrame: null, gameplayTestFrame: null };

export function setEmbeddedGameFramePreviewLocation(options: { previewIndexHtmlLocation: string }): void {
  if (!gameFrames.embeddedGameFrame) throw new Error('No EmbeddedGameFrame registered.');
  gameFrames.embeddedGameFrame.setPreviewLocation(options.previewIndexHtmlLocation);
}

export function loadGameplayTestFrame(options: GameplayTestFrameOptions): void {
  if (!gameFrames.gameplayTestFrame) throw new Error('No GameplayTestFrame registered.');
  gameFrames.gameplayTestFrame.load(options);
}
