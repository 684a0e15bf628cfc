/** How code outside of the editors, such as the tools that put objects on the ground, reaches the in-game editor. */
import type { RaycastAnswer, RaycastRequest } from '@core/tables/raycasts';
import { gameFrames } from '../gameFrames';
import type { InGameEditorUpdateStatus } from './InGameEdition';

/** Asking starts the reload that is pending: ask again until it is up to date. */
export const getInGameEditorUpdateStatus = (): InGameEditorUpdateStatus =>
  gameFrames.embeddedGameFrame?.update() ?? 'disabled';

export const enableInGameEditor = (): void => gameFrames.embeddedGameFrame?.enable();

export async function raycastInGameEditor(request: RaycastRequest): Promise<RaycastAnswer> {
  if (!gameFrames.embeddedGameFrame) throw new Error('No in-game editor is registered.');
  return (await gameFrames.embeddedGameFrame.raycast(request)) as RaycastAnswer;
}
