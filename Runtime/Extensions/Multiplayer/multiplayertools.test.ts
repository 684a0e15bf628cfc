// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { GamePage } from '../../game/GamePage';
import { playScene } from '../../testing/playScene';
import { multiplayer } from './multiplayertools';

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
