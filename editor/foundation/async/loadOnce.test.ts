/*
 * Checks that callers share one load, whether it fails or succeeds.
 */
import { expect, it, vi } from 'vitest';
import { loadOnce } from './loadOnce';

it('loads once for all, and again only after a failure', async () => {
  const load = vi.fn().mockRejectedValueOnce(new Error('lost')).mockResolvedValue('code');
  const get = loadOnce(load);
  // Both calls come before the first load has failed, so they get the same rejection.
  const first = await Promise.allSettled([get(), get()]);
  expect(first.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(load).toHaveBeenCalledTimes(1);
  expect([await get(), await get()]).toEqual(['code', 'code']);
  expect(load).toHaveBeenCalledTimes(2);
});
