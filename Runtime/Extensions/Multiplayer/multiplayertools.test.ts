// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { GamePage } from '../../game/GamePage';
import { playScene } from '../../testing/playScene';
import type { Lobby } from './editor/lobbyProtocol';
import { beginMessagesFrame, multiplayerMessageManager } from './messageManager';
import { multiplayer } from './multiplayertools';
import { peers } from './peerJsHelper';

const companions = vi.hoisted(() => [] as ((page: GamePage) => void)[]);
vi.mock('@runtime/engine', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  addGameCompanion: (companion: (page: GamePage) => void) => companions.push(companion),
}));

afterEach(() => document.body.replaceChildren());

test('a player who gives no name sees no lobbies', async () => {
  const { game, scene, run } = await playScene([], []);
  game.options.playServiceUrl = 'http://play.example';
  for (const companion of companions) companion({ game, element: document.body } as unknown as GamePage);
  const listTitles = () => [...document.querySelectorAll('h1')].map(({ textContent }) => textContent);
  const cancel = () => document.querySelector<HTMLElement>('form button[type=button]')!.click();

  void multiplayer.authenticateAndQuickJoinLobby(scene, true, true);
  expect(listTitles()).toEqual(['Joining a game...', 'Choose a name']);
  cancel();
  await vi.waitFor(() => expect(multiplayer.isSearchingForLobbyToJoin()).toBe(false));
  run(1);
  expect([listTitles(), multiplayer.hasQuickJoinJustFailed()]).toEqual([[], true]);

  void multiplayer.openLobbiesWindow();
  expect(listTitles()).toEqual(['Game lobbies', 'Choose a name']);
  cancel();
  await vi.waitFor(() => expect(listTitles()).toEqual([]));
  expect(multiplayer.isLobbiesWindowOpen()).toBe(false);
});

test('no message of a lobby reaches the next one, whoever has sent it', () => {
  const makeLobby = (id: string): Lobby => ({
    id,
    own: 1,
    host: 1,
    players: [1, 2].map((number) => ({ number, name: '', isConnected: true })),
    isRunning: false,
    minPlayers: 1,
    maxPlayers: 2,
  });
  const ask = vi.fn();
  Object.assign(peers, { connection: { ask, isOpen: () => true, isBusy: () => false } });
  vi.useFakeTimers();
  multiplayer.playInLobby(makeLobby('Friends'));
  multiplayerMessageManager.sendCustomMessage('Chat', 'My address is...');
  vi.advanceTimersByTime(500);
  expect(ask).toHaveBeenCalledTimes(2);
  multiplayer.receiveMessage('Chat', 'Mine is...', 2);
  multiplayer.playInLobby(makeLobby('Strangers'));
  beginMessagesFrame(0);
  expect(multiplayerMessageManager.hasCustomMessageBeenReceived('Chat')).toBe(false);
  vi.advanceTimersByTime(10_000);
  expect(ask).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});
