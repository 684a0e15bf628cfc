import type { GameData } from '@core/tables/savedFormat';
import { closeBrowser } from '@core/testing/openPage';
import { afterAll, bench, describe } from 'vitest';
import { startServices } from '../../../services/startServices';
import { type GameToOpen, openGame } from '../../testing/openGame';

/**
 * How soon players agree, on a network that takes 100 ms and loses 2% of the updates; and what it costs the host to share
 * hundreds of moving objects. Lines say it; the times of the benchmarks themselves mean nothing.
 */
const delay = 100;
const loss = 0.02;

const scripts = [
  'Multiplayer/peer',
  'Multiplayer/peerJsHelper',
  'PlayerAuthentication/playerauthenticationcomponents',
  'PlayerAuthentication/playerauthenticationtools',
  'Multiplayer/multiplayercomponents',
  'Multiplayer/messageManager',
  'Multiplayer/multiplayerVariablesManager',
  'Multiplayer/multiplayertools',
  'Multiplayer/multiplayerobjectruntimebehavior',
].map((name) => `Extensions/${name}.js`);

const makeData = (count: number): GameData => ({
  properties: { projectUuid: 'harbour' },
  variables: [{ name: 'Score', type: 'number', value: 0 }],
  layouts: [
    {
      name: 'Harbour',
      objects: ['Boat', 'Crab'].map((name) => ({
        name,
        type: 'TiledSpriteObject::TiledSprite',
        content: { width: 20, height: 20 },
        variables: [{ name: 'Health', type: 'number', value: 100 }],
        behaviors: [{ name: 'Shared', type: 'Multiplayer::MultiplayerObjectBehavior', content: {} }],
      })),
      instances: [
        { name: 'Boat', persistentUuid: 'boat' },
        ...Array.from({ length: count }, (_, i) => ({
          name: 'Crab',
          x: (i % 25) * 20,
          y: 20 * Math.floor(i / 25),
          persistentUuid: `crab-${i}`,
        })),
      ],
    },
  ],
});

async function playTogether(players: number, count: number) {
  const services = await startServices();
  Object.assign(services.state.playerNetwork, { delay, loss });
  const opened: Awaited<ReturnType<typeof openGame>>[] = [];
  for (let number = 1; number <= players; number++) {
    const name = `Player ${number}`;
    const options: GameToOpen['options'] = {
      playServiceUrl: `${services.url}/play`,
      authenticatedPlayer: { id: name, username: name, token: '' },
    };
    const game = await openGame({ data: makeData(count), options, scripts, width: 64, height: 36 });
    await game.page.evaluate(
      'vnrt.multiplayer.authenticateAndQuickJoinLobby(gamePage.game.getSceneStack().getCurrentScene(), false, false)',
    );
    await game.page.waitForFunction(`vnrt.multiplayer.getCurrentPlayerNumber() === ${number}`);
    opened.push(game);
  }
  const close = async () => {
    for (const game of opened) await game.close();
    await services.close();
  };
  return { pages: opened.map(({ page }) => page), close };
}

const kinds = ['object', 'variable', 'message', 'owner'] as const;
type Times = Record<(typeof kinds)[number], (number | null)[]> & { frames: number[] };

/** A busy machine is no slow network: only what happened while both pages had their frames in time counts. */
const longestFrame = 40;
const hadFrames = ({ frames }: Times, from: number, to: number): boolean =>
  frames.every((time, index) => {
    const next = frames[index + 1] ?? time;
    return next < from || time > to || next - time < longestFrame;
  });

/** Notes when each round's values are first there. The host begins the rounds. */
const watch = (isHost: boolean, rounds: number) => `{
  const { multiplayerMessageManager: messages, registerExtensionCallbacks } = vnrt;
  window.times = { frames: [], begun: [], object: [], variable: [], message: [], owner: [] };
  let next = performance.now() + 500, round = 0;
  registerExtensionCallbacks('Measurement', {
    onScenePostEvents(scene) {
      const now = performance.timeOrigin + performance.now();
      times.frames.push(now);
      const [boat] = scene.getObjects('Boat');
      const [crab] = scene.getObjects('Crab');
      const score = scene.getGame().getVariables().get('Score');
      if (${isHost}) {
        if (performance.now() < next || round === ${rounds}) return;
        next = performance.now() + 350 + 100 * Math.random();
        times.begun[round++] = now;
        boat.setX(round);
        score.setNumber(round);
        messages.sendCustomMessage('round', String(round));
        crab.getBehavior('Shared').setPlayerObjectOwnership(round % 2 ? 2 : 1);
        return;
      }
      const seen = {
        object: boat.getX(),
        variable: score.getAsNumber(),
        message: messages.hasCustomMessageBeenReceived('round') ? Number(messages.getCustomMessageData('round')) : 0,
      };
      for (const [kind, value] of Object.entries(seen)) if (value > 0) times[kind][value - 1] ??= now;
      const owner = crab.getBehavior('Shared').getPlayerObjectOwnership();
      if (owner !== window.lastOwner && owner > 0) times.owner.push(now);
      window.lastOwner = owner;
    },
  });
}`;

function describeTimes(all: number[]): string {
  if (all.length === 0) return 'the machine was too busy';
  const sorted = all.sort((a, b) => a - b);
  const at = (part: number) =>
    Math.round(sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * part))]!);
  return `${at(0.5)} ms, ${at(0.95)} ms for one in 20, ${at(1)} ms at most (${sorted.length} times)`;
}

afterAll(closeBrowser);

const once = { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0 };

describe.each([2, 4])('%d players', (players) => {
  bench(
    'agree',
    async () => {
      const rounds = 50;
      const { pages, close } = await playTogether(players, 1);
      for (const [index, page] of [...pages.entries()].reverse())
        await page.evaluate(watch(index === 0, rounds));
      await pages[0]!.waitForFunction(`times.begun.length === ${rounds}`, null, { timeout: 120_000 });
      await new Promise((resolve) => setTimeout(resolve, 3000));
      const [host, ...others] = await Promise.all(
        pages.map((page) => page.evaluate<Times & { begun: number[] }>('times')),
      );
      for (const kind of kinds) {
        const taken = others.flatMap((times) =>
          host!.begun.flatMap((begun, round) => {
            const seen = times[kind][round];
            return seen && [host!, times].every((each) => hadFrames(each, begun, seen)) ? [seen - begun] : [];
          }),
        );
        console.log(`${players} players, ${kind}: ${describeTimes(taken)}`);
      }
      await close();
    },
    once,
  );
});

bench(
  'sharing 500 moving objects',
  async () => {
    const { pages, close } = await playTogether(2, 500);
    const [host, guest] = pages;
    /** Milliseconds of a frame, on average over some seconds, and how much was sent. */
    const measure = `new Promise((resolve) => {
      const { send } = WebSocket.prototype;
      const all = { frames: 0, time: 0, longest: 0, bytes: 0 };
      WebSocket.prototype.send = function (data) {
        all.bytes += data.length;
        return send.call(this, data);
      };
      const { runFrame } = gamePage;
      gamePage.runFrame = function (...values) {
        for (const crab of this.game.getSceneStack().getCurrentScene().getObjects('Crab')) crab.setX(crab.getX() + window.speed);
        const start = performance.now();
        runFrame.apply(this, values);
        const taken = performance.now() - start;
        all.frames++;
        all.time += taken;
        all.longest = Math.max(all.longest, taken);
      };
      setTimeout(() => {
        WebSocket.prototype.send = send;
        gamePage.runFrame = runFrame;
        resolve(all);
      }, 6000);
    })`;
    type Measured = Record<'frames' | 'time' | 'longest' | 'bytes', number>;
    for (const [what, page, speed] of [
      ['The host, while they move', host!, 0.1],
      ['The host, while they rest', host!, 0],
      ['A guest, while they rest', guest!, 0],
    ] as const) {
      await page.evaluate(`window.speed = ${speed}`);
      const { frames, time, longest, bytes } = await page.evaluate<Measured>(measure);
      console.log(
        `${what}: ${(time / frames).toFixed(2)} ms a frame, ${longest.toFixed(0)} ms the longest, ${Math.round(bytes / 6000)} kB/s sent`,
      );
    }
    await close();
  },
  once,
);
