// @vitest-environment happy-dom
/** How soon players agree, by a clock of its own: a busy machine makes no difference. */
import { EventEmitter } from 'node:events';
import type { GameData } from '@core/tables/savedFormat';
import { afterEach, expect, test, vi } from 'vitest';
import type { WebSocket as ServiceSocket } from 'ws';
import { enterLobbies, seedLobbies } from '../../../services/lobbies';
import type { State } from '../../../services/state';
import type { GamePage } from '../../game/GamePage';
import { hash } from '../../numbers';
import type { MultiplayerObjectRuntimeBehavior } from './multiplayerobjectruntimebehavior';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.doUnmock('@runtime/engine');
});

/** Sockets that lead to the lobby service of this process. */
function connectToService(state: State): void {
  vi.stubGlobal(
    'WebSocket',
    class {
      static OPEN = 1;
      readyState = 1;
      bufferedAmount = 0;
      onopen = () => {};
      onmessage = (_message: { data: string }) => {};
      private readonly service = Object.assign(new EventEmitter(), {
        OPEN: 1,
        readyState: 1,
        send: (data: string) => void setTimeout(() => this.onmessage({ data })),
        ping: () => void this.service.emit('pong'),
      });
      constructor() {
        enterLobbies(this.service as unknown as ServiceSocket, state);
        setTimeout(() => this.onopen());
      }
      send(data: string): void {
        setTimeout(() => this.service.emit('message', Buffer.from(data)));
      }
    },
  );
  vi.stubGlobal('Worker', class {});
}

const data: GameData = { variables: [{ name: 'Score', type: 'number', value: 0 }] };
const behaviors = [{ name: 'Shared', type: 'Multiplayer::MultiplayerObjectBehavior', content: {} }];

/** Each player has the modules of a page of their own. */
async function openPlayer(name: string) {
  vi.resetModules();
  const companions: ((page: GamePage) => void)[] = [];
  vi.doMock('@runtime/engine', async (importOriginal) => ({
    ...(await importOriginal<object>()),
    addGameCompanion: (companion: (page: GamePage) => void) => companions.push(companion),
  }));
  const { multiplayer } = await import('./multiplayertools');
  const { multiplayerMessageManager: messages } = await import('./messageManager');
  await import('./multiplayerobjectruntimebehavior');
  const { playScene, box } = await import('../../testing/playScene');
  const opening = playScene(
    ['Boat', 'Crab'].map((object) => box(object, 20, 20, ...behaviors)),
    ['Boat', 'Crab'].map((object) => ({ name: object, persistentUuid: object })),
    { data },
  );
  await vi.advanceTimersByTimeAsync(10);
  const { game, scene } = await opening;
  Object.assign(game.options, {
    playServiceUrl: 'http://play.example',
    authenticatedPlayer: { id: name, username: name, token: '' },
  });
  for (const companion of companions) companion({ game, element: document.body } as unknown as GamePage);
  void multiplayer.authenticateAndQuickJoinLobby(scene, false, false);
  await vi.advanceTimersByTimeAsync(500);
  expect(multiplayer.isLobbyGameRunning()).toBe(true);
  const [boat, crab] = ['Boat', 'Crab'].map((object) => scene.getObjects(object)[0]!);
  return {
    messages,
    boat: boat!,
    score: game.getVariables().get('Score'),
    owner: crab!.getBehavior('Shared') as unknown as MultiplayerObjectRuntimeBehavior,
    step: () => game.step(1000 / 60),
  };
}

/** Each update takes 100 ms, and 2% get lost. */
test.each([2, 4])('%d players agree within 200 ms on a slow network', async (count) => {
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance', 'Date'],
  });
  let draws = 0;
  vi.spyOn(Math, 'random').mockImplementation(() => hash(draws++));
  const state = { ...seedLobbies(), playerTokens: new Map(), accounts: new Map() } as unknown as State;
  connectToService(state);
  const players: Awaited<ReturnType<typeof openPlayer>>[] = [];
  for (let number = 1; number <= count; number++) players.push(await openPlayer(`Player ${number}`));
  Object.assign(state.playerNetwork, { delay: 100, loss: 0.02 });

  const [host, ...others] = players;
  const longest = { object: 0, variable: 0, message: 0, owner: 0 };
  let round = 0;
  let begun = 0;
  let missing = new Set<string>();
  for (let time = 0; time < 60_000; time++) {
    vi.advanceTimersByTime(1);
    // Their frames are as long, but don't begin together.
    for (const [index, player] of players.entries())
      if (Math.floor((time + 5 * index) / (1000 / 60)) !== Math.floor((time + 5 * index - 1) / (1000 / 60)))
        player.step();
    if (time % 400 === 0) {
      expect([...missing]).toEqual([]);
      round++;
      begun = time;
      missing = new Set(others.flatMap((_, index) => Object.keys(longest).map((kind) => `${kind} ${index}`)));
      host!.boat.setX(round);
      host!.score.setNumber(round);
      host!.messages.sendCustomMessage('round', String(round));
      host!.owner.setPlayerObjectOwnership(round % 2 ? 2 : 1);
    }
    for (const [index, { boat, score, messages, owner }] of others.entries()) {
      const seen = {
        object: boat.getX() === round,
        variable: score.getAsNumber() === round,
        message: messages.getCustomMessageData('round') === String(round),
        owner: owner.getPlayerObjectOwnership() === (round % 2 ? 2 : 1),
      };
      for (const kind of Object.keys(longest) as (keyof typeof longest)[])
        if (seen[kind] && missing.delete(`${kind} ${index}`))
          longest[kind] = Math.max(longest[kind], time - begun);
    }
  }
  for (const time of Object.values(longest)) expect(time).toBeLessThanOrEqual(200);
});
