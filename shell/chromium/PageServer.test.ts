/*
 * Checks over raw TCP sockets that the server drops the oldest connections without a secret once
 * they exceed its limit, while one that has shown a page's secret stays usable.
 */
import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';
import { PageServer } from './PageServer';

test('connections of strangers are bounded, and take nothing from the pages', async () => {
  const server = await PageServer.start();
  onTestFinished(() => server.close());
  const open = async () => {
    // A reset by the server may raise an error event, which would throw without a listener.
    const socket = connect(server.port, '127.0.0.1').on('error', () => {});
    await once(socket, 'connect');
    return socket;
  };
  const origin = 'http://kelvaro.localhost';
  const access = { origin, openShares: new Set<string>(), answerCall: async () => 'answer', connect() {} };
  const { bridge } = server.grant(access);
  const page = await open();
  const ask = async () => {
    const { host, pathname } = new URL(bridge);
    page.write(
      `POST ${pathname} HTTP/1.1\r\nHost: ${host}\r\nOrigin: ${origin}\r\nContent-Length: 0\r\n\r\n`,
    );
    return String((await once(page, 'data'))[0]);
  };
  expect(await ask()).toContain('answer');

  // One after the other: of many at once, the system drops those that don't fit into the server's queue.
  const strangers: Socket[] = [];
  while (strangers.length < 1100) strangers.push(await open());
  // The limit is 1000, so 1100 strangers cost the 100 oldest.
  await expect.poll(() => strangers.filter(({ closed }) => closed).length).toBe(100);
  // Were the page still counted, it would be dropped first, yet 100 strangers would close all the
  // same: only this call tells.
  expect(await ask()).toContain('answer');
});
