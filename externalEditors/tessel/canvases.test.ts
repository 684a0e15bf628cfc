/*
 * Checks that stored sizes and frame counts which the image can't hold are refused.
 */
import { expect, test, vi } from 'vitest';
import { deserializeDocument } from './canvases';

test.each([
  { frameCount: 1e9 },
  { frameCount: 5 },
  { frameCount: 0.5 },
  { frameCount: 1, width: 1e5 },
  { frameCount: 1, height: 0 },
])('refuses a stored drawing whose frames are not in its image: %o', async ({ frameCount, ...size }) => {
  // Each decoded image has room for four frames of 8 by 8; five would need a sheet 40 pixels wide.
  vi.stubGlobal('createImageBitmap', async () => ({ width: 32, height: 8 }));
  const layers = [JSON.stringify({ name: 'Layer 1', frameCount, base64PNG: 'data:image/png;base64,' })];
  const text = JSON.stringify({ modelVersion: 2, tessel: { width: 8, height: 8, ...size, layers } });
  await expect(deserializeDocument(text, 1)).rejects.toThrow("don't fit");
});
