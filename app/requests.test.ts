/*
 * Checks that a time limit or the user ends a request while garbage is collected again and again.
 * The local server never completes an answer: `/silent` gets nothing at all, and other paths get
 * words without end, so only an abort can settle a read.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as delay } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { expect, onTestFinished, test } from 'vitest';
import { limitTime, readBody } from './requests';

test('users and time limits end a request, also after garbage was collected', async () => {
  // Has to come before the new context is made, since only contexts created afterwards have the
  // `gc` function.
  setFlagsFromString('--expose-gc');
  const collectGarbage: () => void = runInNewContext('gc');
  const server = createServer(({ url }, response) => {
    if (url === '/silent') return;
    const timer = setInterval(() => response.write('word'), 5);
    response.once('close', () => clearInterval(timer));
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  const read = async (path: string, signal: AbortSignal): Promise<string> => {
    try {
      const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`;
      for await (const _ of readBody(await fetch(url, { redirect: 'error', signal }), signal));
      return 'all';
    } catch (error) {
      return (error as Error).name;
    }
  };
  const user = new AbortController();
  const answers = Promise.all([
    read('/silent', limitTime(user.signal, 600)),
    read('/endless', limitTime(user.signal, 600)),
    read('/endless', limitTime(user.signal, 1e6)),
  ]);
  // The rounds take about 800 ms, so both limits of 600 ms have passed before the user aborts. The
  // third limit is far off, which leaves that request to the user.
  for (let round = 0; round < 40; round++) {
    await delay(20);
    collectGarbage();
  }
  user.abort();
  expect(await answers).toEqual(['TimeoutError', 'TimeoutError', 'AbortError']);
});
