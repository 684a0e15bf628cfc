/*
 * Checks that a signal from limitTime still aborts by itself after a forced garbage collection,
 * and that the user's own abort gets through as well.
 */
import { setTimeout as delay } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { expect, test } from 'vitest';
import { limitTime } from './limitTime';

test('a time limit survives the garbage collection', async () => {
  setFlagsFromString('--expose-gc');
  // The flag affects contexts created after it is set, so gc is taken from a new one.
  const collectGarbage: () => void = runInNewContext('gc');
  const user = new AbortController();
  const ended: string[] = [];
  const listen = (name: string, signal: AbortSignal) =>
    signal.addEventListener('abort', () => ended.push(`${name}: ${signal.reason.name}`));
  listen('slow', limitTime(user.signal, 300));
  listen('canceled', limitTime(user.signal, 1e6));
  await delay(50);
  collectGarbage();
  await expect.poll(() => ended).toEqual(['slow: TimeoutError']);
  user.abort();
  expect(ended).toEqual(['slow: TimeoutError', 'canceled: AbortError']);
});
