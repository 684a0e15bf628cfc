/*
 * Plays two downloads on a fake clock: one that never answers and one that sends a byte every 59
 * seconds. Both watch the same count of arrivals, so the slow one keeps the silent one alive until
 * its own data stops.
 */
import { expect, it, vi } from 'vitest';
import { fetchFile } from './fetchFile';

it('gives up a download that stands still, before or after its first byte, and no slow one', async () => {
  vi.useFakeTimers();
  let send = (_: string) => {};
  const body = new ReadableStream({
    start(controller) {
      send = (text) => controller.enqueue(new TextEncoder().encode(text));
    },
  });
  vi.stubGlobal('fetch', (url: string, { signal }: { signal: AbortSignal }) =>
    url.includes('silent')
      ? new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
      : Promise.resolve(new Response(body.pipeThrough(new TransformStream(), { signal }), { status: 206 })),
  );
  const onFailed = vi.fn();
  fetchFile('https://silent.example').catch(onFailed);
  const response = await fetchFile('https://slow.example');
  expect(response.status).toBe(206);
  const onEnd = vi.fn();
  response.text().then(onEnd, onEnd);
  await vi.advanceTimersByTimeAsync(59_000);
  expect(onFailed).not.toHaveBeenCalled();
  // Chunks arrive at 59, 118, 177, 236 and 295 seconds, each just before the 60 seconds of silence
  // are over.
  for (let minutes = 0; minutes < 5; minutes++) {
    send('x');
    await vi.advanceTimersByTimeAsync(59_000);
  }
  // It may only have waited for its turn.
  expect(onFailed).not.toHaveBeenCalled();
  expect(onEnd).not.toHaveBeenCalled();
  // Completes 60 seconds since the last chunk. The silent request looked last at 300 seconds, so
  // it fails only at 360.
  await vi.advanceTimersByTimeAsync(1000);
  expect(onEnd).toHaveBeenCalledWith(expect.objectContaining({ name: 'TimeoutError' }));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onFailed).toHaveBeenCalledWith(expect.objectContaining({ name: 'TimeoutError' }));
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
