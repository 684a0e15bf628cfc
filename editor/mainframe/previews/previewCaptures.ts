/** Registered games get their pictures from previews: each takes one of itself, which the editor then shows. */
import { getUserGames } from '@editor/games/UserGames';
import type { CaptureOptions } from '@editor/preview/PreviewLauncher';
import { previewPreferences } from '@editor/preview/preferences';
import { gameApi } from '@editor/services/game';
import { hasService } from '@foundation/services/serviceUrls';
import type { Frame } from '../state/Frame';

/** When the game has usually begun. */
const delayMs = 3000;
const pauseBetweenCapturesMs = 180_000;
/** A preview doesn't wait longer for the service. */
const longestWaitMs = 2000;

/** By game: when its last picture arrived, or the service failed to say where to send one. */
const lastCaptures = new Map<string, number>();

/** Null when there is no picture to take, or nowhere to upload it. Never rejects. */
export async function requestCapture({ getServices }: Frame, gameId: string): Promise<CaptureOptions | null> {
  const { authenticatedUser, preferences } = getServices();
  const { games } = getUserGames(authenticatedUser, preferences).store.getState();
  const isWanted =
    hasService('game') &&
    authenticatedUser.store.getState().session !== null &&
    // Until the list is loaded, the game may be in it.
    (!games || games.some(({ id }) => id === gameId)) &&
    preferences.get(previewPreferences.takeScreenshotOnPreview) &&
    Date.now() - (lastCaptures.get(gameId) ?? 0) > pauseBetweenCapturesMs;
  if (!isWanted) return null;
  try {
    const { signedUrls } = await gameApi('POST /resource-signed-url', {
      body: { uploadType: 'game-screenshot', files: [{ contentType: 'image/png' }] },
      signal: AbortSignal.timeout(longestWaitMs),
    });
    const [target] = signedUrls;
    if (!target) throw new Error('No signed url returned');
    return { screenshots: [{ ...target, delayTimeInSeconds: delayMs }] };
  } catch (error) {
    console.error('Error caught while creating signed URLs for game resources. Skipping.', error);
    // The next previews shouldn't wait again.
    lastCaptures.set(gameId, Date.now());
    return null;
  }
}

/** Adds the pictures that have arrived to those of the game, if it is registered. Never rejects. */
export async function finishCapture(
  { getServices }: Frame,
  gameId: string,
  { screenshots }: CaptureOptions,
): Promise<void> {
  const { authenticatedUser, preferences } = getServices();
  const userGames = getUserGames(authenticatedUser, preferences);
  const session = userGames.store.getSession();
  try {
    const answers = await Promise.all(
      screenshots.map(async ({ publicUrl }) => {
        const { ok } = await fetch(publicUrl, { method: 'HEAD' });
        return ok ? [publicUrl] : [];
      }),
    );
    const arrivedUrls = answers.flat();
    // The preview was closed before the picture was taken.
    if (arrivedUrls.length === 0) return;
    lastCaptures.set(gameId, Date.now());
    if (!session || !(await userGames.find(gameId))) return;
    // Another computer may have added pictures since the list was loaded.
    const game = await gameApi('GET /game/:id', { path: { id: gameId }, session });
    const known = game.screenshotUrls ?? [];
    // Each window of a preview reports the same picture.
    const added = arrivedUrls.filter((url) => !known.includes(url));
    if (added.length === 0) return;
    await userGames.update(gameId, { screenshotUrls: [...known, ...added] }, session);
  } catch (error) {
    console.error('Error while updating game with new screenshots:', error);
  }
}
