/*
 * Checks which responses `downloadIcon` accepts or rejects, with a stubbed `fetch`.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { downloadIcon } from './downloadIcon';

afterEach(() => vi.unstubAllGlobals());

// Base64 makes 4 characters of 3 bytes: 76,800 bytes give 102,400, exactly the limit, and 76,801
// give 102,404.
it.each([
  [76_800, 'IMAGE/SVG+XML', 200, /^data:image\/svg\+xml;base64,/],
  [76_801, 'image/png', 200, /too big/],
  [10, 'image/png', 200, /Wrong content type/],
  [10, 'image/svg+xml', 404, /404/],
])('%i bytes of %s with the status %i', async (size, type, status, result) => {
  vi.stubGlobal(
    'fetch',
    async () => new Response('x'.repeat(size), { status, headers: { 'content-type': type } }),
  );
  expect(await downloadIcon('https://icons.example/a.svg').catch(String)).toMatch(result);
});
