// @vitest-environment happy-dom
import { TextureBudget } from '@foundation/images/TextureBudget';
import { expect, it, vi } from 'vitest';
import { makeVideoReader } from './fileReaders';

// The metadata event is sent by hand after reading has begun, because the reader only starts to
// listen for it inside `read`.
it('refuses a video before it is decoded, once the images and videos of a project are too many', async () => {
  const video = document.createElement('video');
  vi.spyOn(document, 'createElement').mockReturnValue(video);
  Object.assign(video, { videoWidth: 8000, videoHeight: 8000 });
  const textures = new TextureBudget();
  // With this much taken, the video's 8000 × 8000 = 64 million pixels are what goes over the
  // budget.
  textures.reserve(950_000_000);
  const reading = makeVideoReader(textures).read('video.webm', { name: 'Video' } as never);
  video.dispatchEvent(new Event('loadedmetadata'));
  await expect(reading).rejects.toThrow('megapixels');
  expect(video.hasAttribute('src')).toBe(false);
});
