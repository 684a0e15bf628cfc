import { once } from 'node:events';
import { get } from 'node:http';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type ClientOptions, WebSocket } from 'ws';
import type { DebuggerServerAddress } from './channels';
import { registerDebuggerServer } from './debuggerServer';
import { createTestProcess, type RecordingWindow } from './testing/RecordingShell';

async function openEditor() {
  const main = createTestProcess();
  const feature = registerDebuggerServer(main);
  onTestFinished(async () => feature.stop?.());
  const start = async (window: RecordingWindow): Promise<DebuggerServerAddress> => {
    await main.shell.sendFromPage(window, 'debugger-start-server');
    const [channel, payload] = window.sent.at(-1) as [string, { address: DebuggerServerAddress }];
    expect(channel).toBe('debugger-start-server-done');
    return payload.address;
  };
  return { shell: main.shell, feature, start };
}

const connect = async (
  { port }: DebuggerServerAddress,
  token: string,
  options: ClientOptions = {},
): Promise<WebSocket> => {
  const socket = new WebSocket(`ws://127.0.0.1:${port}/?token=${token}`, {
    origin: 'http://play.localhost',
    ...options,
  });
  await once(socket, 'open');
  return socket;
};

const upgrade = {
  Connection: 'Upgrade',
  Upgrade: 'websocket',
  'Sec-WebSocket-Key': 'dGhlIHNhbXBsZSBub25jZQ==',
  'Sec-WebSocket-Version': '13',
};

/** The events sent to the page, without the responses to its own requests. */
const getEvents = (window: RecordingWindow) =>
  window.sent.filter(([channel]) => !String(channel).endsWith('-done'));

test('games and page exchange messages, and ids are never reused', async () => {
  const { shell, start } = await openEditor();
  const window = shell.windows.create();
  const address = await start(window);
  expect(await start(window)).toEqual(address);

  const first = await connect(address, address.token);
  first.send('{"command":"status"}');
  await expect
    .poll(() => getEvents(window))
    .toEqual([
      ['debugger-connection-opened', { id: 'preview-ws-0' }],
      ['debugger-message-received', { id: 'preview-ws-0', message: '{"command":"status"}' }],
    ]);

  const received = once(first, 'message');
  await shell.sendFromPage(window, 'debugger-send-message', { id: 'preview-ws-0', message: 'play' });
  expect(String((await received)[0])).toBe('play');
  expect(window.sent.at(-1)).toEqual(['debugger-send-message-done']);

  const closed = once(first, 'close');
  await shell.sendFromPage(window, 'debugger-close-all-connections');
  await closed;
  await shell.sendFromPage(window, 'debugger-send-message', { id: 'preview-ws-0', message: 'play' });
  expect(window.sent.at(-1)).toEqual([
    'debugger-send-message-done',
    `No debugger server for window ${window.id}`,
  ]);

  const next = await start(window);
  await expect(connect(next, address.token)).rejects.toThrow('401');
  await connect(next, next.token);
  await expect
    .poll(() => getEvents(window).at(-1))
    .toEqual(['debugger-connection-opened', { id: 'preview-ws-1' }]);
});

test('connections without the token of that server are refused', async () => {
  const { shell, start } = await openEditor();
  const [address, other] = [await start(shell.windows.create()), await start(shell.windows.create())];
  expect(other.port).not.toBe(address.port);
  for (const token of ['', 'x'.repeat(32), other.token])
    await expect(connect(address, token)).rejects.toThrow('401');
  await expect(connect(address, address.token, { origin: 'https://example.com' })).rejects.toThrow('401');

  // A malformed URL comes from no game, but anyone on the network can send one.
  const request = get({ port: address.port, path: '//', headers: upgrade });
  const [response] = await once(request, 'response');
  expect(response.statusCode).toBe(401);
  response.resume();
  await connect(address, address.token);
});

test('a closed window frees its port, and the others go on', async () => {
  const { shell, feature, start } = await openEditor();
  const [first, second] = [shell.windows.create(), shell.windows.create()];
  const [address, other] = [await start(first), await start(second)];
  await feature.releaseWindow?.(first.id);
  await expect(connect(address, address.token)).rejects.toThrow('ECONNREFUSED');
  await connect(other, other.token);
});

// Devices have another address than this computer. For tests, macOS has none.
test.skipIf(process.platform === 'darwin')(
  'a device that answers no pings is gone until it does',
  async () => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    onTestFinished(() => void vi.useRealTimers());
    const { shell, start } = await openEditor();
    const window = shell.windows.create();
    const address = await start(window);
    const localAddress = '127.0.0.2';
    const lost = await connect(address, address.token, { localAddress, autoPong: false });
    const playing = await connect(address, address.token, { localAddress });
    const atBreakpoint = await connect(address, address.token, { autoPong: false });
    playing.on('ping', () => playing.send('answered'));
    const countAnswers = () =>
      getEvents(window).filter(([channel]) => channel === 'debugger-message-received').length;
    for (let pings = 1; pings <= 3; pings++) {
      vi.advanceTimersByTime(30_000);
      await expect.poll(countAnswers).toBe(pings);
    }
    const getEnds = () => getEvents(window).filter(([channel]) => channel === 'debugger-connection-closed');
    expect(getEnds()).toEqual([['debugger-connection-closed', { id: 'preview-ws-0' }]]);
    // It only slept.
    lost.pong();
    await expect
      .poll(() => getEvents(window).at(-1))
      .toEqual(['debugger-connection-opened', { id: 'preview-ws-3' }]);
    for (const game of [lost, playing, atBreakpoint]) game.close();
    await expect.poll(() => getEnds().length).toBe(4);
  },
);
