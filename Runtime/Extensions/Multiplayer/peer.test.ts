import { expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startServices } from '../../../services/startServices';
import type { Lobby } from './editor/lobbyProtocol';
import { LobbyConnection } from './peer';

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

it('frees the place of a player who leaves while the connection is lost, as soon as it is back', async () => {
  const services = await startServices();
  const open = async (name: string) => {
    const seen: { lobby: Lobby | null } = { lobby: null };
    const connection = await LobbyConnection.open(
      `${services.url}/play`,
      { game: 'sea', name },
      {
        onLobby: (lobby) => {
          seen.lobby = lobby;
        },
        onLobbies() {},
        onRefused() {},
        onMessage() {},
        onReconnected() {},
      },
    );
    return { connection, getNames: () => seen.lobby?.players.map((player) => player.name) ?? [] };
  };
  const ada = await open('Ada');
  ada.connection.ask({ do: 'create' });
  await expect.poll(ada.getNames).toEqual(['Ada']);
  const ben = await open('Ben');
  ben.connection.ask({ do: 'join' });
  await expect.poll(ada.getNames).toEqual(['Ada', 'Ben']);

  isCut = true;
  sockets[1]!.terminate();
  await expect.poll(() => ben.connection.isBusy()).toBe(true);
  ben.connection.ask({ do: 'leave' });
  expect(ben.getNames()).toEqual([]);
  isCut = false;
  // The service would give the place away after a minute.
  await expect.poll(ada.getNames, { timeout: 5000 }).toEqual(['Ada']);
  expect(ben.getNames()).toEqual([]);
  ada.connection.ask({ do: 'leave' });
  await services.close();
});
