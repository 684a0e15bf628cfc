// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { SceneRequest } from '../../../scene/RuntimeScene';
import { playScene } from '../../../testing/playScene';
import { sharedStates } from '../messageManager';
import '../multiplayertools';
import { peers } from '../peerJsHelper';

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
