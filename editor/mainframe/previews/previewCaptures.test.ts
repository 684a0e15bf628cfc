/*
 * Runs requestCapture and finishCapture against test services that keep their state in memory,
 * from asking for an upload address to the picture showing up in a game. Both tests share one
 * frame, one signed-in user and the times that previewCaptures keeps by game, so their order
 * matters: the second needs 'ada-game-1' to have no pause yet.
 */
import { makeUser } from '@editor/account/testing/makeUser';
import { previewPreferences } from '@editor/preview/preferences';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it, vi } from 'vitest';
import { people } from '../../../services/people';
import { signIn } from '../../../services/testing/signIn';
import type { Frame, FrameServices } from '../state/Frame';
import { finishCapture, requestCapture } from './previewCaptures';

const services = await startTestServices();
const session = await signIn(services, people.ada);
const preferences = new PreferencesStore();
const authenticatedUser = makeUser({ session });
const frame = {
  getServices: () => ({ authenticatedUser, preferences }) as Partial<FrameServices> as FrameServices,
} as Frame;

/**
 * Lists all games, so a picture added to the wrong one would show too.
 */
const getScreenshots = () =>
  [...services.state.games.values()].map(({ id, screenshotUrls }) => [id, screenshotUrls.length]);

it('adds a picture that has arrived once to its game, then takes none for a while', async () => {
  const capture = await requestCapture(frame, 'ada-game-2');
  const { signedUrl } = capture!.screenshots[0]!;
  // The preview was closed too early.
  await finishCapture(frame, 'ada-game-2', capture!);
  // Nothing was uploaded, so the HEAD request fails and no pause begins.
  expect(await requestCapture(frame, 'ada-game-2')).not.toBeNull();

  const headers = { 'Content-Type': 'image/png' };
  expect((await fetch(signedUrl, { method: 'PUT', headers, body: 'picture' })).ok).toBe(true);
  // The second round finds the address among the known ones and adds nothing, so the count stays
  // 1.
  for (const _window of [1, 2]) await finishCapture(frame, 'ada-game-2', capture!);
  expect(getScreenshots()).toEqual([
    ['ada-game-1', 0],
    ['ada-game-2', 1],
    ['ben-game-1', 0],
  ]);
  expect(await requestCapture(frame, 'ada-game-2')).toBeNull();
  // The pause is kept by game: one for 'ada-game-2' doesn't hold back 'ada-game-1'.
  expect(await requestCapture(frame, 'ada-game-1')).not.toBeNull();
  preferences.set(previewPreferences.takeScreenshotOnPreview, false);
  expect(await requestCapture(frame, 'ada-game-1')).toBeNull();
  preferences.set(previewPreferences.takeScreenshotOnPreview, true);
});

it('lets previews start when the service is silent', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  services.failNext('game POST /resource-signed-url', 'no answer');
  const startTime = performance.now();
  expect(await requestCapture(frame, 'ada-game-1')).toBeNull();
  expect(performance.now() - startTime).toBeLessThan(10_000);
  const { calls } = services;
  const callsCount = calls.length;
  // The failure began a pause for 'ada-game-1'. 'unregistered' is refused because the list of
  // games is loaded by now; without a list, its id would pass.
  for (const gameId of ['ada-game-1', 'unregistered']) expect(await requestCapture(frame, gameId)).toBeNull();
  expect(calls).toHaveLength(callsCount);
});
