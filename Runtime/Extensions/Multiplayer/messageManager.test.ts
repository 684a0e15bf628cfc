import { expect, test, vi } from 'vitest';
import {
  beginMessagesFrame,
  multiplayerMessageManager,
  notePlayerLeft,
  receiveCustomMessage,
} from './messageManager';
import { peers } from './peerJsHelper';

test('whoever sends faster than this game runs is not heard later and later', () => {
  const { getCustomMessageData, hasCustomMessageBeenReceived } = multiplayerMessageManager;
  receiveCustomMessage('Chat', 'Hello', 3);
  for (let i = 0; i < 100_000; i++) receiveCustomMessage('Position', i, 2);
  beginMessagesFrame(0);
  expect([getCustomMessageData('Chat'), getCustomMessageData('Position')]).toEqual(['Hello', '99000']);
  let frames = 0;
  while (hasCustomMessageBeenReceived('Position')) beginMessagesFrame(++frames);
  expect([frames, getCustomMessageData('Position')]).toEqual([1000, '99999']);
});

test('all of a long list arrives, also when it is sent faster than this game runs', () => {
  const { hasCustomMessageBeenReceived } = multiplayerMessageManager;
  let heard = 0;
  for (let frame = 0; frame < 1200; frame++) {
    if (frame < 500) for (let i = 0; i < 2; i++) receiveCustomMessage('Row', 2 * frame + i, 2);
    beginMessagesFrame(1e6 + frame * 16);
    if (hasCustomMessageBeenReceived('Row')) heard++;
  }
  expect(heard).toBe(1000);
});

test('nobody can fill the memory of others with long messages', () => {
  const { getCustomMessageData } = multiplayerMessageManager;
  const text = 'x'.repeat(100_000);
  const names = Array.from({ length: 500 }, (_, i) => `Data ${i}`);
  for (const [i, name] of names.entries()) {
    receiveCustomMessage(name, text, 2);
    if (i % 100 === 99) beginMessagesFrame(i);
  }
  const kept = names.filter((name) => getCustomMessageData(name) === text);
  expect([kept.length < 110, kept.at(-1)]).toEqual([true, names.at(-1)]);

  // Those that come before an earlier one wait, or are sent again.
  const receive = vi.fn();
  peers.on('test', receive);
  const send = (data: object) => peers.onMessage(2, { kind: 'test', ...data });
  const sendLater = () => names.forEach((_, i) => void send({ id: 1000 + i, after: i, content: text }));
  sendLater();
  for (const i of names.keys()) send({ id: i });
  peers.receiveAll();
  expect(receive.mock.calls.length).toBeLessThan(600);
  sendLater();
  peers.receiveAll();
  expect(receive).toHaveBeenCalledTimes(1000);
  peers.reset();
});

test('whoever takes the number of a player who left is heard, though a last message of that one came late', async () => {
  const { getCustomMessageData, hasCustomMessageBeenReceived } = multiplayerMessageManager;
  /** What the page of another player sends first. */
  const sendFrom = async (name: string) => {
    vi.resetModules();
    const page = await import('./peerJsHelper');
    const ask = vi.fn();
    const players = [1, 2].map((number) => ({ number, name: '', isConnected: true }));
    Object.assign(page.peers, { lobby: { own: 2, players }, connection: { ask } });
    page.peers.deliver('custom', { name: 'Chat', data: name });
    return ask.mock.calls[0]![0].data;
  };
  const hear = (data: unknown) => {
    peers.onMessage(2, data);
    peers.receiveAll();
    beginMessagesFrame(0);
    return hasCustomMessageBeenReceived('Chat') && getCustomMessageData('Chat');
  };
  vi.useFakeTimers();
  const last = await sendFrom('Ada');
  notePlayerLeft(2);
  expect([hear(last), hear(last), hear(await sendFrom('Ben'))]).toEqual(['Ada', false, 'Ben']);
  vi.useRealTimers();
});

test('whoever takes the number of a player who left has a ping of their own', () => {
  const players = [1, 2].map((number) => ({ number, name: '', isConnected: true }));
  Object.assign(peers, { lobby: { own: 1, players } });
  peers.onMessage(2, { kind: 'pong', content: performance.now() - 500 });
  peers.receiveAll();
  expect(multiplayerMessageManager.getPlayerPing(2)).toBeGreaterThan(400);
  Object.assign(peers, { lobby: { own: 1, host: 2, players } });
  const { getCurrentPlayerPing, getPlayerPing } = multiplayerMessageManager;
  expect([getPlayerPing(1), getCurrentPlayerPing()]).toEqual([getPlayerPing(2), getPlayerPing(2)]);
  notePlayerLeft(2);
  expect(multiplayerMessageManager.getPlayerPing(2)).toBe(0);
  peers.reset();
});

test('a message that takes long to arrive is not sent again and again, but soon to a player who is back', () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const players = [1, 2].map((number) => ({ number, name: '', isConnected: true }));
  const connection = { ask: vi.fn(), socket: {}, isBusy: () => true };
  Object.assign(peers, { lobby: { own: 1, players }, connection });
  const countSent = (milliseconds: number) => {
    connection.ask.mockClear();
    vi.advanceTimersByTime(milliseconds);
    return connection.ask.mock.calls.length;
  };
  peers.deliver('test', 'long');
  expect(countSent(10_000)).toBe(0);
  connection.isBusy = () => false;
  expect(countSent(10_000)).toBeLessThan(8);
  peers.lobby = { ...peers.lobby! };
  expect(countSent(300)).toBe(1);
  peers.reset();
  peers.connection = null;
  vi.useRealTimers();
});
