// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { PreviewQueue } from './PreviewQueue';
import {
  fallbackImagePath,
  getResource3DPreviewOrRequest,
  setCachedResource3DPreview,
  setResource3DPreviewRequester,
} from './previewCache';
import { useResource3DPreviewUpdates } from './useResource3DPreviewUpdates';

const fetched: string[] = [];
const renderModel = vi.fn(async (url: string) => `blob:${url}`);
let queue: PreviewQueue;
beforeEach(() => {
  fetched.length = 0;
  renderModel.mockClear();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('fetch', async (url: string) => {
    fetched.push(url);
    return new Response('glTF', { status: url.includes('missing') ? 404 : 200 });
  });
  queue = new PreviewQueue(() => ({ renderModel, terminate() {} }));
  setResource3DPreviewRequester(queue.getResourcePreview);
  return () => setResource3DPreviewRequester(null);
});

it('fetches and renders each model once, and goes on after one that fails', async () => {
  const urls = ['a', 'missing', 'a', 'b', 'missing'];
  const expected = ['blob:a', fallbackImagePath, 'blob:a', 'blob:b', fallbackImagePath];
  expect(await Promise.all(urls.map(queue.getResourcePreview))).toEqual(expected);
  expect(await Promise.all(urls.map(queue.getResourcePreview))).toEqual(expected);
  expect(fetched).toEqual(['a', 'missing', 'b']);
  expect(renderModel).toHaveBeenCalledTimes(2);
});

it('keeps the thumbnail of a changed file until the new one is there, then frees it', async () => {
  const revoke = vi.spyOn(URL, 'revokeObjectURL');
  await queue.getResourcePreview('a?cache=1');
  expect(getResource3DPreviewOrRequest('a?cache=2')).toBe('blob:a?cache=1');
  await expect.poll(() => getResource3DPreviewOrRequest('a?cache=2')).toBe('blob:a?cache=2');
  expect(revoke).toHaveBeenCalledExactlyOnceWith('blob:a?cache=1');
});

it('tells of a thumbnail that arrives while its list is being rendered', () => {
  vi.stubGlobal('requestAnimationFrame', (run: FrameRequestCallback) => run(0));
  const update = vi.fn();
  renderHook(() => {
    useResource3DPreviewUpdates(update);
    useLayoutEffect(() => setCachedResource3DPreview('a', 'blob:a'), []);
  });
  expect(update).toHaveBeenCalledOnce();
});
