import { afterAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startServices } from '../../../services/startServices';
import type { Lobby, Refusal } from './editor/lobbyProtocol';
import { LobbyConnection } from './peer';
import { peers } from './peerJsHelper';

let isCut = false;
const sockets: WebSocket[] = [];
vi.stubGlobal(
  'WebSocket',
  class extends WebSocket {
    constructor(url: string) {
      // Nobody listens there.
      super(isCut ? 'ws://127.0.0.1:1' : url);
      this.on('error', () => {});
      sockets.push(this);
    }
  },
);

const services = await startServices();
afterAll(() => services.close());

async function open(name: string, game: string) {
  const seen = { lobby: null as Lobby | null, refusals: [] as Refusal[], messages: [] as unknown[] };
  const connection = await LobbyConnection.open(
    `${services.url}/play`,
    { game, name },
    {
      onLobby: (lobby) => {
        seen.lobby = lobby;
      },
      onLobbies() {},
      onRefused: (reason) => seen.refusals.push(reason),
      onMessage: (_, data) => seen.messages.push(data),
      onReconnected() {},
    },
  );
  return { connection, seen, getNames: () => seen.lobby?.players.map((player) => player.name) ?? [] };
}

it('finds a game for a player who waits in a lobby, or says why there is none', async () => {
  // This game needs two players.
  const [ada, ben] = [await open('Ada', 'ada-game-1'), await open('Ben', 'ada-game-1')];
  ada.connection.ask({ do: 'create' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  ada.connection.ask({ do: 'quickJoin' });
  await expect.poll(() => ada.seen.refusals).toEqual(['NOT_ENOUGH_PLAYERS']);
  ben.connection.ask({ do: 'quickJoin', lobby: '' });
  await expect.poll(() => ben.seen.refusals).toEqual(['UNKNOWN']);
  ben.connection.ask({ do: 'create' });
  await expect.poll(ben.getNames).toEqual(['Ben']);
  ben.connection.ask({ do: 'quickJoin', lobby: ada.seen.lobby!.id });
  await expect.poll(() => ada.seen.lobby?.isRunning).toBe(true);
  // Cancelled before the answer: the player sees no game begin.
  ada.connection.ask({ do: 'leave' });
  ada.connection.ask({ do: 'quickJoin', lobby: ben.seen.lobby!.id });
  const onLobby = vi.fn();
  Object.assign((ada.connection as unknown as { listener: object }).listener, { onLobby });
  ada.connection.ask({ do: 'leave' });
  await expect.poll(ben.getNames).toEqual(['Ben']);
  expect(onLobby).not.toHaveBeenCalledWith(expect.objectContaining({ isRunning: true }));
  ben.connection.ask({ do: 'leave' });
});

it('lets a player who opens the game again after a crash play at once, and not as the guest of nobody', async () => {
  const ada = await open('Ada', 'sea');
  ada.connection.ask({ do: 'quickJoin' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  const { socket } = ada.connection;
  ada.connection.socket = null;
  sockets.find((each) => Object.is(each, socket))!.terminate();

  const [again, friend] = [await open('Ada again', 'sea'), await open('Ben', 'sea')];
  again.connection.ask({ do: 'quickJoin' });
  await expect.poll(again.getNames).toEqual(['Ada again']);
  friend.connection.ask({ do: 'quickJoin' });
  await expect.poll(friend.getNames).toEqual(['Ada again', 'Ben']);

  again.connection.ask({ do: 'leave' });
  await expect.poll(friend.getNames).toEqual(['Ben']);
  again.connection.ask({ do: 'quickJoin', lobby: ada.seen.lobby!.id });
  await expect.poll(again.getNames).toEqual(['Ada', 'Ada again']);
  expect(again.seen.lobby).toMatchObject({ own: 2, host: 2 });
  for (const { connection } of [again, friend]) connection.ask({ do: 'leave' });
});

it('frees the place of a player who leaves while the connection is lost, as soon as it is back', async () => {
  const ada = await open('Ada', 'sea');
  ada.connection.ask({ do: 'create' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  const ben = await open('Ben', 'sea');
  ben.connection.ask({ do: 'join' });
  await expect.poll(ada.getNames).toEqual(['Ada', 'Ben']);

  isCut = true;
  sockets.at(-1)!.terminate();
  await expect.poll(() => ben.connection.isBusy()).toBe(true);
  ben.connection.ask({ do: 'leave' });
  expect(ben.getNames()).toEqual([]);
  isCut = false;
  // The service would give the place away after a minute.
  await expect.poll(ada.getNames, { timeout: 5000 }).toEqual(['Ada']);
  expect(ben.getNames()).toEqual([]);
  ada.connection.ask({ do: 'leave' });
});

it('finds the next game though it was asked for before anybody noticed that the connection is lost', async () => {
  const [ada, ben] = [await open('Ada', 'sea'), await open('Ben', 'sea')];
  ada.connection.ask({ do: 'create' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  ben.connection.ask({ do: 'create' });
  await expect.poll(ben.getNames).toEqual(['Ben']);

  const socket = sockets.at(-1)!;
  socket.send = () => {};
  ben.connection.ask({ do: 'leave' });
  ben.connection.ask({ do: 'quickJoin', lobby: ada.seen.lobby!.id });
  socket.terminate();
  await expect.poll(ben.getNames, { timeout: 5000 }).toEqual(['Ada', 'Ben']);
  expect(ben.seen.lobby?.isRunning).toBe(true);
  for (const { connection } of [ada, ben]) connection.ask({ do: 'leave' });
});

it('sends what is repeated while the connection is lost once, and hears what comes again only once', async () => {
  const [ada, ben] = [await open('Ada', 'sea'), await open('Ben', 'sea')];
  ada.connection.ask({ do: 'create' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  ben.connection.ask({ do: 'join' });
  await expect.poll(ben.getNames).toEqual(['Ada', 'Ben']);

  isCut = true;
  sockets.at(-1)!.terminate();
  await expect.poll(() => ben.connection.isBusy()).toBe(true);
  Object.assign(peers, { lobby: ben.seen.lobby, connection: ben.connection });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  for (let i = 0; i < 500; i++) peers.deliver('test', i);
  vi.advanceTimersByTime(3000);
  vi.useRealTimers();
  isCut = false;
  await expect.poll(() => ada.seen.messages.length, { timeout: 5000 }).toBeGreaterThanOrEqual(500);
  ada.connection.ask({ do: 'leave' });
  await expect.poll(ben.getNames).toEqual(['Ben']);
  expect(ada.seen.messages).toHaveLength(500);

  const receive = vi.fn();
  peers.on('test', receive);
  for (const data of [...ada.seen.messages, ...ada.seen.messages]) peers.onMessage(1, data);
  peers.receiveAll();
  expect(receive).toHaveBeenCalledTimes(500);
  peers.reset();
  ben.connection.ask({ do: 'leave' });
});

it('keeps only so much for a player who is away', async () => {
  const [ada, ben] = [await open('Ada', 'sea'), await open('Ben', 'sea')];
  ada.connection.ask({ do: 'create' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  ben.connection.ask({ do: 'join' });
  await expect.poll(ben.getNames).toEqual(['Ada', 'Ben']);
  const isThere = () => ada.seen.lobby?.players[1]?.isConnected;

  isCut = true;
  sockets.at(-1)!.terminate();
  await expect.poll(isThere).toBe(false);
  for (let i = 0; i < 20; i++) ada.connection.ask({ do: 'send', data: 'x'.repeat(900_000) });
  ada.connection.ask({ do: 'send', to: 1, data: 'sent' });
  await expect.poll(() => ada.seen.messages, { timeout: 5000 }).toEqual(['sent']);
  isCut = false;
  await expect.poll(isThere, { timeout: 5000 }).toBe(true);
  ada.connection.ask({ do: 'send', data: 'short' });
  await expect.poll(() => ben.seen.messages.at(-1), { timeout: 5000 }).toBe('short');
  expect(ben.seen.messages.length).toBeLessThan(10);
  for (const { connection } of [ada, ben]) connection.ask({ do: 'leave' });
});

it('refuses what is too long for the service, which would end the connection', async () => {
  const [ada, ben] = [await open('Ada', 'sea'), await open('Ben', 'sea')];
  ada.connection.ask({ do: 'create' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  ben.connection.ask({ do: 'join' });
  await expect.poll(ben.getNames).toEqual(['Ada', 'Ben']);

  const { socket } = ben.connection;
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  Object.assign(peers, { lobby: ben.seen.lobby, connection: ben.connection });
  for (const content of ['é'.repeat(600_000), 'short']) peers.deliver('test', content);
  await expect.poll(() => ada.seen.messages[0]).toMatchObject({ content: 'short' });
  expect(ada.seen.messages[0]).not.toHaveProperty('after');
  expect(ben.connection.socket).toBe(socket);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
  peers.reset();
  for (const { connection } of [ada, ben]) connection.ask({ do: 'leave' });
});

it('has no new state sent while the last one is still on its way, wherever it waits', async () => {
  const { connection } = await open('Ada', 'sea');
  const { beats } = connection as unknown as { beats: number[] };
  await expect.poll(() => beats.length).toBe(0);

  const socket = sockets.at(-1)!;
  const { send } = socket;
  const queue: string[] = [];
  socket.send = (message: string) => void queue.push(message);
  connection.sendState('');
  expect(connection.isBusy()).toBe(false);
  await expect.poll(() => connection.isBusy()).toBe(true);
  socket.send = send;
  for (const message of queue) socket.send(message);
  await expect.poll(() => connection.isBusy()).toBe(false);

  // The network itself becomes slower.
  await expect.poll(() => beats.length).toBe(0);
  socket.send = (message: string) => void setTimeout(() => send.call(socket, message, {}), 1000);
  connection.sendState('');
  await expect.poll(() => connection.isBusy()).toBe(true);
  await expect.poll(() => connection.isBusy(), { timeout: 5000 }).toBe(false);
  connection.sendState('');
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(connection.isBusy()).toBe(false);
});

it('loses only the player whose message can not be answered', async () => {
  const [ada, ben] = [await open('Ada', 'sea'), await open('Ben', 'sea')];
  const nested = `${'['.repeat(50_000)}${']'.repeat(50_000)}`;
  ada.connection.ask({ do: 'create' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  ben.connection.ask({ do: 'join' });
  await expect.poll(ben.getNames).toEqual(['Ada', 'Ben']);
  const { socket } = ada.connection;
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const stranger = new WebSocket(`${services.url.replace('http', 'ws')}/play/lobbies`);
  await expect.poll(() => stranger.readyState).toBe(WebSocket.OPEN);
  for (const [bad, message] of [
    [ben.connection.socket!, `{"do":"send","data":${nested}}`],
    [stranger, '{"do":"enter","game":{"toString":1}}'],
  ] as const) {
    bad.send(message);
    await expect.poll(() => bad.readyState).toBe(WebSocket.CLOSED);
  }
  expect(log).toHaveBeenCalledTimes(2);
  log.mockRestore();
  expect(ada.connection.socket).toBe(socket);
  for (const { connection } of [ada, ben]) connection.ask({ do: 'leave' });
});
