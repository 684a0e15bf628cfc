// @vitest-environment happy-dom
import { bench } from 'vitest';
import { box, playScene } from '../../testing/playScene';
import { sharedStates } from './messageManager';
import './multiplayerobjectruntimebehavior';
import { peers } from './peerJsHelper';

/** What it costs the host to tell the others of 500 objects. It does so 30 times a second. */
const shared = { name: 'Shared', type: 'Multiplayer::MultiplayerObjectBehavior', content: {} };
const steered = { name: 'Steered', type: 'TopDownMovementBehavior::TopDownMovementBehavior', content: {} };
const { scene } = await playScene(
  [box('Crab', 20, 20, shared, steered)],
  Array.from({ length: 500 }, (_, x) => ({ name: 'Crab', x, persistentUuid: `crab-${x}` })),
);
const players = [1, 2].map((number) => ({ number, name: '', isConnected: true }));
peers.lobby = { id: '', own: 1, host: 1, players, isRunning: true, minPlayers: 1, maxPlayers: 8 };

let now = 0;
const tell = () => {
  now += 1000 / 30;
  JSON.stringify(sharedStates['objects']!.collect(scene, { now, isWhole: false, isAsked: false }));
};
// By then, the others know them all.
for (let message = 0; message < 100; message++) tell();

bench('500 objects that rest', tell);
bench('500 objects that move', () => {
  for (const crab of scene.getObjects('Crab')) crab.setX(crab.getX() + 1);
  tell();
});
