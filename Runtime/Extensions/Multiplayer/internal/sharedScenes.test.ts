// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { SceneRequest } from '../../../scene/RuntimeScene';
import { playScene } from '../../../testing/playScene';
import { sharedStates } from '../messageManager';
import '../multiplayertools';
import { peers } from '../peerJsHelper';

test.each(['events', 'the host'])('a restart after a pause that %s ended happens once', async (ending) => {
  const { game, run } = await playScene([], [], { data: { layouts: [{ name: 'Pause' }] } });
  const players = [1, 2].map((number) => ({ number, name: '', isConnected: true }));
  peers.lobby = { id: '', own: 2, host: 1, players, isRunning: true, minPlayers: 1, maxPlayers: 8 };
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
