// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { box, playScene } from '../../../testing/playScene';
import '../multiplayerobjectruntimebehavior';
import { peers } from '../peerJsHelper';
import { getSharedInstances } from './sharedInstances';

const shared = { name: 'Shared', type: 'Multiplayer::MultiplayerObjectBehavior', content: {} };
const players = [1, 2].map((number) => ({ number, name: '', isConnected: true }));
/**
 * As own equals host, this player is the host. Most tests let player 2 speak by passing 2 as the
 * sender.
 */
const lobby = { id: '', own: 1, host: 1, players, isRunning: true, minPlayers: 1, maxPlayers: 8 };

test('a newcomer learns of all objects, even of many that are seldom told of', async () => {
  const { scene } = await playScene(
    [box('Crab', 20, 20, shared)],
    Array.from({ length: 200 }, (_, x) => ({ name: 'Crab', x, persistentUuid: `crab-${x}` })),
  );
  peers.lobby = lobby;

  let now = 0;
  /** The ids of what two messages a second describe in full. */
  const listDescribed = (messages: number, isAsked: boolean) => {
    const described = new Set<string>();
    for (let message = 0; message < messages; message++) {
      now += 500;
      // Only the first message is asked for. Asking puts all own objects back to the start of the
      // queue, so asking each time would describe the same first 25 over and over.
      const options = { now, isWhole: false, isAsked: isAsked && message === 0 };
      const { states } = getSharedInstances(scene).collect(options);
      for (const [id, { values }] of Object.entries(states))
        if (values?.fields?.['layer'] !== undefined) described.add(id);
    }
    return described;
  };
  // After these ten seconds all 200 have been told of, so a message describes at most 25 of them,
  // not 50. Eight messages then make exactly 200, with no room for repeats.
  listDescribed(20, false);
  expect(listDescribed(8, true).size).toBe(200);
});

test('a newcomer gets many objects little by little', async () => {
  const { scene } = await playScene(
    [box('Crab', 20, 20, shared)],
    Array.from({ length: 200 }, (_, x) => ({ name: 'Crab', x, persistentUuid: `crab-${x}` })),
  );
  peers.lobby = lobby;
  const instances = getSharedInstances(scene);
  for (const member of instances.members) member.properties.playerNumber = member.heldFor = 2;
  const send = vi.spyOn(peers, 'send');
  const countSent = (act: () => void) => {
    send.mockClear();
    act();
    return new Set(send.mock.calls.map(([, content]) => (content as { id: string }).id)).size;
  };
  const collect = (now: number) => instances.collect({ now, isWhole: true, isAsked: false });
  // An empty list says that player 2 knows none of the objects. As they are held for that player,
  // they are kept instead of deleted, and nothing is sent before the next collect.
  expect(countSent(() => instances.follow({ ids: [] }, 2))).toBe(0);
  expect(countSent(() => collect(0))).toBeLessThan(50);
  const sendAll = () => {
    // These times run from 10 to 190, far below the 2000 ms after which something is given again.
    // The first run therefore sends the 175 that are left after 25 went out at 0, and the second
    // run none.
    for (let message = 1; message < 20; message++) collect(message * 10);
  };
  expect(countSent(sendAll)).toBeGreaterThan(150);
  expect(countSent(sendAll)).toBe(0);
  send.mockRestore();
});

test('of many objects that the events of all create, guests lose none while the host, who came later, tells of them', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const play = async () => {
    const { scene } = await playScene([box('Crab', 20, 20, shared)], []);
    const crabs = Array.from({ length: 120 }, () => scene.createObject('Crab', { x: 0, y: 0, layer: '' }));
    return { instances: getSharedInstances(scene), list: () => scene.getObjects('Crab'), crabs };
  };
  const guest = await play();
  vi.advanceTimersByTime(3000);
  const host = await play();
  // The messages describe 50, 50 and 20 new objects, 120 in all by the third. The first and the
  // fourth are whole. In the first, an empty id stands for those still to come and keeps the guest
  // from deleting its unnamed objects; by the fourth, all have ids.
  for (let message = 0; message < 4; message++) {
    peers.lobby = lobby;
    const options = { now: performance.now(), isWhole: message % 3 === 0, isAsked: false };
    const news = host.instances.collect(options);
    // Both scenes share one peers object, so the lobby has to be switched to player 2 before the
    // guest follows, and back before the host collects again.
    peers.lobby = { ...lobby, own: 2 };
    guest.instances.follow(news, 1);
    expect(guest.list()).toEqual(guest.crabs);
    vi.advanceTimersByTime(33);
  }
  expect([...guest.instances.byId.keys()]).toEqual([...host.instances.byId.keys()]);
  vi.useRealTimers();
});

test('others change only the behaviors that are synchronized', async () => {
  const type = 'TopDownMovementBehavior::TopDownMovementBehavior';
  const behaviors = ['Walk', 'Keys'].map((name) => ({
    name,
    type,
    synchronizedOverNetwork: name === 'Walk',
  }));
  // Values are taken only from an object's owner, so the crab has to belong to player 2.
  const ofOther = { ...shared, content: { playerNumber: 2 } };
  const { scene } = await playScene(
    [box('Crab', 20, 20, ofOther, ...behaviors)],
    [{ name: 'Crab', persistentUuid: 'crab' }],
  );
  peers.lobby = lobby;
  const [crab] = scene.getObjects('Crab');
  const off = { isActive: false, fields: {} };
  const values = { behaviors: { Walk: off, Keys: off, Shared: off } };
  getSharedInstances(scene).follow({ states: { crab: { object: 'Crab', owner: 2, values } } }, 2);
  // Walk alone is turned off, although the news ask for all three.
  expect(crab!.behaviors.filter((behavior) => behavior.activated()).map(({ name }) => name)).toEqual([
    'Shared',
    'Keys',
  ]);
});

test('what a player has deleted stays so, although it is given once more', async () => {
  const { scene } = await playScene([box('Crab', 20, 20, shared)], []);
  peers.lobby = lobby;
  const crab = { object: 'Crab', owner: 1, values: { fields: { layer: '' } } };
  const give = () => getSharedInstances(scene).followChange('2:given', 1, crab, 2);
  give();
  expect(scene.getObjects('Crab')).toHaveLength(1);
  // This happens while no news are followed, so it is remembered as this player's own deletion,
  // and the id is refused for the settling time.
  scene.getObjects('Crab')[0]!.deleteFromScene();
  give();
  expect(scene.getObjects('Crab')).toHaveLength(0);
});

test('what a player has deleted just before a restart is there again with their next news', async () => {
  const { scene } = await playScene(
    [box('Crab', 20, 20, { ...shared, content: { playerNumber: 2 } })],
    [{ name: 'Crab', persistentUuid: 'crab' }],
  );
  peers.lobby = lobby;
  const crab = { object: 'Crab', owner: 2, values: { fields: { layer: '' } } };
  const instances = getSharedInstances(scene);
  // The deletion is noted as told by player 2. For a second, the id would count as late news from
  // others, but from player 2 it means a fresh start.
  instances.follow({ deleted: ['crab'] }, 2);
  expect(scene.getObjects('Crab')).toHaveLength(0);
  instances.follow({ states: { crab } }, 2);
  expect(scene.getObjects('Crab')).toHaveLength(1);
});

test('nobody can fill the scene of others', async () => {
  const { scene } = await playScene([box('Crab', 20, 20, shared)], []);
  peers.lobby = lobby;
  const crab = { object: 'Crab', owner: 2, values: { fields: { layer: '' } } };
  const instances = getSharedInstances(scene);
  // Of each message, at most 200 unknown ids are looked into, so the limit of 5000 is reached
  // after 25 of the 50 messages.
  for (let message = 0; message < 50; message++) {
    const ids = Array.from({ length: 1000 }, (_, i) => `2:${message}:${i}`);
    instances.follow({ states: Object.fromEntries(ids.map((id) => [id, crab])) }, 2);
  }
  expect(scene.getAllInstances().length).toBe(5000);
  instances.followChange('2:given', 2, crab, 2);
  expect(scene.getAllInstances().length).toBe(5000);
});

test('nobody can fill the memory of others with long variables, but one object may have a large one', async () => {
  const { scene } = await playScene(
    [box('Crab', 20, 20, { ...shared, content: { playerNumber: 2 } })],
    Array.from({ length: 100 }, (_, i) => ({ name: 'Crab', persistentUuid: `crab-${i}` })),
  );
  peers.lobby = lobby;
  const notes = scene.getObjects('Crab').map((crab) => crab.getVariables().get('Note'));
  // The first text goes to crab-0, the second to crab-1 and so on. The sum covers all 100 crabs,
  // also those that a message leaves out.
  const tell = (...texts: string[]) => {
    const states = texts.map((text, i) => [`crab-${i}`, { values: { variables: { Note: text } } }]);
    getSharedInstances(scene).follow({ states: Object.fromEntries(states) }, 2);
    return notes.reduce((sum, note) => sum + note.getAsString().length, 0);
  };
  expect(tell('x'.repeat(500_000))).toBe(500_000);
  // Each text is shorter than the one accepted above, but together they have 9,000,000 characters,
  // of which about 2,000,000 may stay.
  const total = tell(...notes.map(() => 'x'.repeat(90_000)));
  expect(total).toBeGreaterThan(1_500_000);
  expect(total).toBeLessThan(2_500_000);
  // Also the crabs whose long text was refused take a short one: 100 times 5 characters.
  expect(tell(...notes.map(() => 'short'))).toBe(500);
});

test('what a player invents holds up nobody', async () => {
  const { scene } = await playScene([box('Crab', 20, 20, shared)], [{ name: 'Crab' }]);
  peers.lobby = lobby;
  // Each that is looked into is compared with all instances of the scene.
  let compared = 0;
  // The getter counts the ids that get as far as a comparison. All ids share this one object, as a
  // spread copy would have a plain value instead.
  const crab = {
    get object() {
      compared++;
      return 'Crab';
    },
    owner: 2,
    values: {},
  };
  const states = Object.fromEntries(Array.from({ length: 10_000 }, (_, i) => [`2:${i}`, crab]));
  getSharedInstances(scene).follow({ states }, 2);
  // If all ids were refused before any comparison, the upper bound alone would prove nothing. With
  // 200 ids looked into, the count stays below 500.
  expect(compared).toBeGreaterThan(0);
  expect(compared).toBeLessThan(500);
});

test('nobody can create something out of reach', async () => {
  const { scene } = await playScene([box('Crab', 20, 20, shared)], []);
  peers.lobby = lobby;
  // A number and a text, as both are converted. The values serve twice, to place the new object
  // and then to set its fields, and neither step may let them through.
  const crab = { object: 'Crab', owner: 2, values: { fields: { layer: '', x: 1e300, y: '1e300' } } };
  getSharedInstances(scene).follow({ states: { '2:far': crab } }, 2);
  expect(scene.getObjects('Crab').map((each) => [each.getX(), each.getY()])).toEqual([[0, 0]]);
});

test('after the events, what has just come from another player, or gone to one, is steered elsewhere', async () => {
  const { scene, run } = await playScene([box('Crab', 20, 20, shared)], [{ name: 'Crab' }]);
  peers.lobby = lobby;
  const crab = { object: 'Crab', owner: 2, values: { fields: { layer: '' } } };
  const [given] = getSharedInstances(scene).members;
  // Both changes happen within the events of a single frame, so ownership has to be looked at
  // again after them.
  const events = () => {
    getSharedInstances(scene).follow({ states: { '2:new': crab } }, 2);
    given!.setPlayerObjectOwnership(2);
  };
  Object.assign(scene, { events });
  run(1);
  expect(scene.getObjects('Crab').map((each) => each.isSteeredElsewhere)).toEqual([true, true]);
});
