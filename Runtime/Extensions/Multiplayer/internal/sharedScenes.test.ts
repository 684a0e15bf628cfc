// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { SceneRequest } from '../../../scene/RuntimeScene';
import { playScene } from '../../../testing/playScene';
import { sharedStates } from '../messageManager';
import '../multiplayertools';
import { peers } from '../peerJsHelper';
import { forgetHostScenes } from './sharedScenes';

const players = [1, 2].map((number) => ({ number, name: '', isConnected: true }));
peers.lobby = { id: '', own: 2, host: 1, players, isRunning: true, minPlayers: 1, maxPlayers: 8 };

test.each(['events', 'the host'])('a restart after a pause that %s ended happens once', async (ending) => {
  const { game, run } = await playScene([], [], { data: { layouts: [{ name: 'Pause' }] } });
  const getScene = () => game.getSceneStack().getCurrentScene()!;
  const go = (request: SceneRequest) => {
    getScene().request = request;
    run(1);
  };
  const hear = (starts: number, ...names: string[]) => {
    sharedStates['scenes']!.receive(getScene(), { names, starts }, 1);
    run(1);
  };
  hear(1, 'Scene');
  go({ kind: 'push', sceneName: 'Pause' });
  hear(2, 'Scene', 'Pause');
  expect(getScene().getName()).toBe('Pause');
  if (ending === 'events') go({ kind: 'pop' });
  hear(2, 'Scene');
  expect(getScene().getName()).toBe('Scene');

  go({ kind: 'replace', sceneName: 'Scene', stopsOthers: true });
  const restarted = getScene();
  hear(3, 'Scene');
  expect(getScene()).toBe(restarted);
  // This time, only the events of the host do it.
  hear(4, 'Scene');
  expect(getScene()).not.toBe(restarted);
});

test.each([
  ['goes on', 1],
  ['restarts the level', 3],
])('after a pause, players are where the host is who %s', async (_, starts) => {
  const { game, run } = await playScene([], [], { data: { layouts: [{ name: 'Pause' }] } });
  const stack = game.getSceneStack();
  const level = stack.getCurrentScene();
  const hear = (number: number, ...names: string[]) => {
    sharedStates['scenes']!.receive(stack.getCurrentScene()!, { names, starts: number }, 1);
    run(1);
    return stack.getCurrentScene()!;
  };
  hear(1, 'Scene');
  hear(2, 'Scene', 'Pause');
  expect(hear(2, 'Scene', 'Pause').getName()).toBe('Pause');
  const next = hear(starts, 'Scene');
  expect([next.getName(), next === level]).toEqual(['Scene', starts === 1]);
  expect(hear(starts, 'Scene')).toBe(next);
});

test('players follow who becomes the host during a pause, and restarts the level from there', async () => {
  const { game, run } = await playScene([], [], { data: { layouts: [{ name: 'Pause' }] } });
  const stack = game.getSceneStack();
  const level = stack.getCurrentScene()!;
  const hear = (names: string[], allStarts: number[]) => {
    const content = { names, starts: allStarts.at(-1), allStarts };
    sharedStates['scenes']!.receive(stack.getCurrentScene()!, content, 1);
    run(1);
    return stack.getCurrentScene()!;
  };
  hear(['Scene'], [1]);
  expect(hear(['Scene', 'Pause'], [1, 2]).getName()).toBe('Pause');
  forgetHostScenes(true);
  hear(['Scene', 'Pause'], [5, 6]);
  const next = hear(['Scene'], [7]);
  expect([next.getName(), next === level]).toEqual(['Scene', false]);
  expect(hear(['Scene'], [7])).toBe(next);
});

test.each([
  ['at once', []],
  ['a moment later', ['Loading']],
])(
  'players whose events are ahead restart the level once, also by way of a scene that the host leaves %s',
  async (_, between) => {
    const { game, run } = await playScene([], [], { data: { layouts: [{ name: 'Loading' }] } });
    const getScene = () => game.getSceneStack().getCurrentScene()!;
    const hear = (starts: number, name = 'Scene') => {
      sharedStates['scenes']!.receive(getScene(), { names: [name], starts }, 1);
      run(1);
      return getScene();
    };
    const level = hear(1);
    for (const sceneName of ['Loading', 'Scene']) {
      getScene().request = { kind: 'replace', sceneName, stopsOthers: true };
      run(1);
      hear(1);
    }
    const restarted = getScene();
    expect([restarted.getName(), restarted === level]).toEqual(['Scene', false]);
    for (const name of between) expect(hear(2, name)).toBe(restarted);
    expect(hear(3)).toBe(restarted);
    // This time, only the host goes there.
    expect(hear(4, 'Loading').getName()).toBe('Loading');
  },
);

test('players who were away while the host paused go on, but not after a restart', async () => {
  const { game, run } = await playScene([], [], { data: { layouts: [{ name: 'Pause' }] } });
  const getScene = () => game.getSceneStack().getCurrentScene()!;
  /** What the host tells after these changes. */
  const tellAfter = (...requests: SceneRequest[]) => {
    for (const request of requests) {
      getScene().request = request;
      run(1);
    }
    return sharedStates['scenes']!.collect(getScene(), { now: 0, isWhole: false, isAsked: false });
  };
  const { lobby } = peers;
  peers.lobby = { ...lobby!, own: 1 };
  const before = tellAfter();
  const paused = tellAfter({ kind: 'push', sceneName: 'Pause' }, { kind: 'pop' });
  const restarted = tellAfter({ kind: 'replace', sceneName: 'Scene', stopsOthers: true });
  peers.lobby = lobby;

  const guest = await playScene([], []);
  const stack = guest.game.getSceneStack();
  const hear = (message: unknown) => {
    sharedStates['scenes']!.receive(stack.getCurrentScene()!, message, 1);
    guest.run(1);
    return stack.getCurrentScene();
  };
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 5000);
  const scene = hear(before);
  expect(hear(paused)).toBe(scene);
  expect(hear(restarted)).not.toBe(scene);
  clock.mockRestore();
});

test.each([
  [['Scene'], ['Level', 'Pause']],
  [
    ['Scene', 'Pause'],
    ['Level', 'Pause'],
  ],
  [
    ['Level', 'Shop', 'Pause'],
    ['Level', 'Pause'],
  ],
  [['Level', 'Shop', 'Pause'], ['Level']],
  [['Level'], Array.from({ length: 25 }, () => 'Level')],
])('whoever joins in %j while the host is in %j gets there once', async (own, names) => {
  const layouts = ['Level', 'Shop', 'Pause'].map((name) => ({ name }));
  const { game, run } = await playScene([], [], { data: { layouts } });
  const stack = game.getSceneStack();
  stack.clear();
  for (const name of own) stack.push(name);
  let now = performance.now();
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now);
  const reached = new Set<unknown>();
  for (let message = 0; message < 100; message++) {
    now += 33;
    sharedStates['scenes']!.receive(stack.getCurrentScene()!, { names, starts: 1 }, 1);
    run(2);
    if (stack._stack.map((scene) => scene.getName()).join() === names.join())
      reached.add(stack._stack.at(-1));
  }
  clock.mockRestore();
  expect(reached.size).toBe(1);
});

test('a host can fill nobody with scenes and timers', async () => {
  const { game, run } = await playScene([], []);
  const stack = game.getSceneStack();
  const names = Array.from({ length: 1000 }, () => 'Scene');
  const timers = Array.from({ length: 1000 }, (_, i) => [`Timer ${i}`, 5, false]);
  const clock = vi.spyOn(performance, 'now');
  for (let message = 1; message < 100; message++) {
    clock.mockReturnValue(message * 2000);
    sharedStates['scenes']!.receive(stack.getCurrentScene()!, { names, starts: 1, timers }, 1);
    run(1);
  }
  clock.mockRestore();
  expect(stack._stack).toHaveLength(1);
  const scene = stack.getCurrentScene()!;
  const invented = ['x'.repeat(1000), 5, false];
  sharedStates['scenes']!.receive(scene, { names: ['Scene'], starts: 1, timers: [invented, ...timers] }, 1);
  expect(scene.getTimers().names()).toEqual(timers.slice(0, 100).map(([name]) => name));
});
