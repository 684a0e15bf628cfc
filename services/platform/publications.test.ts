/*
 * Publishes a small archive to a real local platform, but throws away the answer to the first
 * finish request after the server has handled it. The upload has to ask again, and the platform
 * has to recognise what it already published.
 */
import { uploadPublication } from '@editor/export/publication/uploadPublication';
import { createPlatformApiClient } from '@editor/platform/PlatformApiClient';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { strToU8, zipSync } from 'fflate';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startPlatform } from './startPlatform';

test('a game is published though the answer that says so gets lost', async () => {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const api = createPlatformApiClient({ baseUrl: platform.url });
  const { token, wallet } = await new TestWallet().signIn(api);
  const { id } = await api.registerGame(token, { name: 'Moon', projectUuid: 'moon' });
  // Kept before the stub replaces it; otherwise the stub would call itself without end.
  const { fetch } = globalThis;
  let isLost = false;
  vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
    const response = await fetch(url, options);
    if (isLost || !url.endsWith('/finish')) return response;
    isLost = true;
    throw new TypeError('Failed to fetch');
  });
  onTestFinished(() => void vi.unstubAllGlobals());

  const { website } = await uploadPublication({
    gameId: id,
    session: { token, wallet, nickname: null, apiUrl: platform.url },
    archive: new Blob([zipSync({ 'index.html': strToU8('Moon') })]),
    onProgress() {},
    onFinish() {},
  });
  // Checking isLost proves that an answer really was dropped, so the test can't pass without the
  // failure.
  expect([isLost, website]).toEqual([true, expect.stringContaining(id)]);
});
