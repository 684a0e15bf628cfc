/*
 * Checks the waiting times and the final error on a faked clock, and that a success ends the
 * attempts.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { retryIfFailed } from './retryIfFailed';

afterEach(() => void vi.useRealTimers());

it('waits longer before each attempt, and throws the error of the last one', async () => {
  vi.useFakeTimers();
  const start = Date.now();
  const attempts: number[] = [];
  const result = retryIfFailed({ times: 3, backoff: { initialDelay: 100 } }, async () => {
    attempts.push(Date.now() - start);
    throw new Error(`attempt ${attempts.length}`);
  });
  // Attached before the timers run: the rejection would otherwise come while nothing handles it.
  const failure = expect(result).rejects.toThrow('attempt 3');
  await vi.runAllTimersAsync();
  await failure;
  // The wait doubles by default: 100 ms, then 200 ms, so the third attempt starts at 300.
  expect(attempts).toEqual([0, 100, 300]);
});

it('gives the first success', async () => {
  const operation = vi.fn().mockRejectedValueOnce(new Error('not yet')).mockResolvedValue('done');
  await expect(retryIfFailed({ times: 5 }, operation)).resolves.toBe('done');
  expect(operation).toHaveBeenCalledTimes(2);
});
