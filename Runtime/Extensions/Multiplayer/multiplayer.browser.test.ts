import { closeBrowser } from '@core/testing/openPage';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { WebSocket } from 'ws';
import { startServices } from '../../../services/startServices';
import { objects, painting, resources } from '../../testing/extensionObjects';
import { openGame } from '../../testing/openGame';

afterAll(closeBrowser);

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
  'TileMap/helper/TileMapHelper',
  'TileMap/collision/TransformedTileMap',
  'TileMap/AbstractTileMapRuntimeObject',
  'TileMap/simpletilemapruntimeobject',
  'TileMap/tilemapruntimeobject-renderer',
].map((name) => `Extensions/${name}.js`);

const shared = (name: string, playerNumber = 0) => ({
  name,
  type: 'TiledSpriteObject::TiledSprite',
  content: { width: 20, height: 20 },
  behaviors: [{ name: 'Shared', type: 'Multiplayer::MultiplayerObjectBehavior', content: { playerNumber } }],
});
const { behaviors } = shared('Quay');
const data = {
  properties: { projectUuid: 'harbour' },
  resources: { resources },
  variables: [{ name: 'Score', type: 'number', value: 0 }],
  layouts: [
    {
      name: 'Harbour',
      objects: [
        shared('Boat'),
        shared('Crab'),
        shared('Gull', 2),
        { ...objects.Painted, name: 'Quay', behaviors },
      ],
      instances: [
        { name: 'Boat', x: 10, y: 20, persistentUuid: 'the-boat' },
        { name: 'Gull', x: 20, y: 30, persistentUuid: 'the-gull' },
        { name: 'Quay', persistentUuid: 'the-quay', stringProperties: painting([[0, 0]]) },
      ],
    },
    { name: 'Sea', objects: [] },
  ],
};

async function startLobby() {
  const services = await startServices();
  onTestFinished(() => services.close());
  Object.assign(services.state.playerNetwork, { delay: 50, loss: 0.02 });
  const join = async (name: string) => {
    const authenticatedPlayer = { id: name, username: name, token: '' };
    const { page, messages, close } = await openGame({
      data: data as never,
      options: { playServiceUrl: `${services.url}/play`, authenticatedPlayer },
      scripts,
      width: 200,
      height: 100,
    });
    onTestFinished(close);
    /** Runs code in the game, with these at hand, and resolves with its last value. */
    const run = (code: string): Promise<unknown> =>
      page.evaluate(`{
        const { multiplayer, multiplayerMessageManager: messages, multiplayerVariablesManager: variables } = vnrt;
        const { game } = gamePage;
        const scene = game.getSceneStack().getCurrentScene();
        const find = (name) => scene.getObjects(name);
        const score = game.getVariables().get('Score');
        ${code}
      }`);
    await run('multiplayer.authenticateAndQuickJoinLobby(scene, true, false)');
    await expect.poll(() => run('multiplayer.isLobbyGameRunning()')).toBe(true);
    return { run, messages, close, page };
  };
  return { services, join };
}
const xOf = (name: string) => `find('${name}').map((object) => Math.round(object.getX()))`;

test('players see the same game, whoever joins and leaves', async () => {
  const { join } = await startLobby();
  const ada = await join('Ada');
  await ada.run(
    `find('Boat')[0].setX(100); find('Quay')[0].setTileAtGridCoordinates(1, 2, 0);
     score.setNumber(5); scene.createObject('Crab', { x: 7, y: 7 }); null`,
  );
  const ben = await join('Ben');
  await expect.poll(() => ben.run(xOf('Boat'))).toEqual([100]);
  await expect.poll(() => ben.run(xOf('Crab'))).toEqual([7]);
  await expect.poll(() => ben.run(`find('Quay')[0].getTileAtGridCoordinates(2, 0)`)).toBe(1);
  await expect.poll(() => ben.run('score.getAsNumber()')).toBe(5);
  expect(await ben.run('[multiplayer.getCurrentPlayerNumber(), multiplayer.isCurrentPlayerHost()]')).toEqual([
    2,
    false,
  ]);
  expect(await ada.run('multiplayer.getPlayerUsername(2)')).toBe('Ben');

  // The second player owns something, too, and takes over what the host had.
  await ben.run(`
    const crab = scene.createObject('Crab', { x: 50, y: 50 });
    crab.getBehavior('Shared').takeObjectOwnership();
    variables.takeVariableOwnership(scene, score);
    score.setNumber(6);
    find('Boat')[0].getBehavior('Shared').takeObjectOwnership();
    find('Boat')[0].setX(120);
  `);
  await expect.poll(() => ada.run(xOf('Crab'))).toEqual([7, 50]);
  await expect.poll(() => ada.run(xOf('Boat'))).toEqual([120]);
  await expect.poll(() => ada.run('score.getAsNumber()')).toBe(6);

  await ada.run(`find('Crab')[0].deleteFromScene(); scene.getTimers().start('Tide');`);
  await expect.poll(() => ben.run(xOf('Crab'))).toEqual([50]);
  await expect.poll(() => ben.run(`scene.getTimers().getTime('Tide')`)).toBeGreaterThan(0);

  // Without its host, the game goes on with the next player, and with what that one owns.
  await ben.run(`find('Boat')[0].getBehavior('Shared').removeObjectOwnership()`);
  const cleo = await join('Cleo');
  await expect.poll(() => cleo.run(xOf('Boat'))).toEqual([120]);
  await ada.close();
  await expect.poll(() => ben.run('multiplayer.isCurrentPlayerHost()')).toBe(true);
  await ben.run(`find('Boat')[0].setX(130)`);
  await expect.poll(() => cleo.run(xOf('Boat'))).toEqual([130]);
  await expect.poll(() => cleo.run('multiplayer.isMigratingHost()')).toBe(false);
  // Hidden pages get no animation frames. Others need what this one owns.
  await ben.run(`
    Object.defineProperty(document, 'hidden', { value: true });
    gamePage.requestFrame = () => {};
    scene.request = { kind: 'replace', sceneName: 'Sea' };
  `);
  await expect.poll(() => cleo.run('scene.getName()')).toBe('Sea');
  expect([...ada.messages, ...ben.messages, ...cleo.messages]).toEqual([]);
});

test('guests have what the host makes for them, also when they come back', async () => {
  const { join } = await startLobby();
  const ada = await join('Ada');
  let ben = await join('Ben');
  await ada.run(`
    const crab = scene.createObject('Crab', { x: 30, y: 30 });
    crab.getBehavior('Shared').setPlayerObjectOwnership(2);
    crab.addForce(5, 0, 1);
  `);
  const isOwn = `find('Crab').map((crab) => crab.getBehavior('Shared').isObjectOwnedByCurrentPlayer())`;
  await expect.poll(() => ben.run(isOwn)).toEqual([true]);
  await ben.run(`find('Crab')[0].clearForces(); find('Crab')[0].setX(60)`);
  await expect.poll(() => ada.run(xOf('Crab'))).toEqual([60]);
  // What an owner doesn't tell of for a while would be gone by then.
  const wait = (player: typeof ada) =>
    player.run('new Promise((resolve) => setTimeout(() => resolve(null), 4500))');
  await wait(ada);
  expect([await ada.run(xOf('Crab')), await ben.run(xOf('Crab'))]).toEqual([[60], [60]]);

  // The gull is the second player's, and comes back with him.
  await ben.close();
  await expect.poll(() => ada.run(xOf('Gull'))).toEqual([]);
  ben = await join('Ben');
  await ben.run(`find('Gull')[0].setX(77)`);
  await expect.poll(() => ada.run(xOf('Gull'))).toEqual([77]);
  expect([...ada.messages, ...ben.messages]).toEqual([]);
});

test('the others follow a restart of the scene, once', async () => {
  const { join } = await startLobby();
  const [ada, ben] = [await join('Ada'), await join('Ben')];
  await ben.run(`
    window.starts = 0;
    vnrt.registerExtensionCallbacks('Test', { onSceneLoaded() { starts++; } });
  `);
  // A newcomer can't follow the host before hearing where the host is.
  await ada.run('score.setNumber(1)');
  await expect.poll(() => ben.run('score.getAsNumber()')).toBe(1);
  const restart = `scene.request = { kind: 'replace', sceneName: 'Harbour', stopsOthers: true }; null`;
  await ada.run(restart);
  await expect.poll(() => ben.run('starts')).toBe(1);
  // The events of both do it, but not at the same moment. They have a second for that, and a busy computer may need
  // longer: the page's clock stands still.
  await ben.run('const now = performance.now(); performance.now = () => now; null');
  await ben.run(restart);
  await ada.run(restart);
  await ada.run('score.setNumber(2)');
  await expect.poll(() => ben.run('score.getAsNumber()')).toBe(2);
  expect(await ben.run('starts')).toBe(2);
  expect([...ada.messages, ...ben.messages]).toEqual([]);
});

test('whoever loses the connection comes back, and the game goes on meanwhile', async () => {
  const { services, join } = await startLobby();
  const [ada, ben] = [await join('Ada'), await join('Ben')];
  await ben.run(`scene.createObject('Crab', { x: 50, y: 50 }).getBehavior('Shared').takeObjectOwnership()`);
  await expect.poll(() => ada.run(xOf('Crab'))).toEqual([50]);
  // A network that is gone closes nothing.
  await ben.run(`{
    const { socket } = vnrt.peers.connection;
    socket.onmessage = null;
    socket.send = () => {};
  }
  find('Crab')[0].setX(60);`);
  await ada.run('score.setNumber(9)');
  await expect.poll(() => ben.run('score.getAsNumber()')).toBe(9);
  await expect.poll(() => ada.run(xOf('Crab'))).toEqual([60]);
  expect(await ben.run('[multiplayer.getCurrentPlayerNumber(), multiplayer.isLobbyGameRunning()]')).toEqual([
    2,
    true,
  ]);

  // Nobody waits for a host that is away.
  await ada.run('vnrt.peers.connection.socket.close(4000)');
  await expect.poll(() => ben.run('multiplayer.isCurrentPlayerHost()')).toBe(true);
  await expect.poll(() => ada.run('multiplayer.isCurrentPlayerHost()')).toBe(false);
  await ben.run('score.setNumber(10)');
  await expect.poll(() => ada.run('score.getAsNumber()')).toBe(10);

  // Who stays away loses the place. The service doesn't wait for a minute here, and the page's clock leaps over it.
  services.state.longestAbsence = 10_000;
  await ben.run(`
    window.WebSocket = class {
      static OPEN = 1;
      constructor() { throw new Error('There is no network.'); }
    };
    vnrt.peers.connection.socket.close(4000);
  `);
  await expect.poll(() => ada.run('multiplayer.isPlayerConnected(2)')).toBe(false);
  expect(await ada.run(xOf('Crab'))).toEqual([60]);
  await expect.poll(() => ada.run(xOf('Crab'))).toEqual([]);
  expect(await ben.run('multiplayer.isLobbyGameRunning()')).toBe(true);
  await ben.run(`
    const now = performance.now.bind(performance);
    performance.now = () => now() + 60_000;
    null;
  `);
  await expect.poll(() => ben.run('multiplayer.isLobbyGameRunning()')).toBe(false);
  expect([...ada.messages, ...ben.messages]).toEqual([]);
});

test('four players see the same, and get each message once, with its sender', async () => {
  const { join } = await startLobby();
  const [ada, ben] = [await join('Ada'), await join('Ben')];
  const guests = [ben, await join('Cleo'), await join('Dan')];
  for (const { run } of guests)
    await run(`
      window.received = [];
      vnrt.registerExtensionCallbacks('Test', {
        onScenePostEvents() {
          if (messages.hasCustomMessageBeenReceived('hello'))
            received.push([messages.getCustomMessageData('hello'), messages.getCustomMessageSender('hello')]);
        },
      });
    `);
  await ada.run(`
    messages.sendCustomMessage('hello', 'one');
    score.fromObject({ lives: 3 });
    messages.sendVariableCustomMessage('hello', score);
  `);
  await ben.run(`find('Boat')[0].getBehavior('Shared').takeObjectOwnership(); find('Boat')[0].setX(120);`);
  const owner = `find('Boat')[0].getBehavior('Shared').getPlayerObjectOwnership()`;
  for (const { run } of [ada, ...guests])
    await expect
      .poll(() => run(`[${xOf('Boat')}, ${owner}, score.toObject()]`))
      .toEqual([[120], 2, { lives: 3 }]);
  for (const { run } of guests)
    await expect
      .poll(() => run('received'))
      .toEqual([
        ['one', 1],
        ['{"lives":3}', 1],
      ]);
  await expect.poll(() => ada.run('messages.getPlayerPing(2)')).toBeGreaterThanOrEqual(100);
});

test("a player who sends nonsense, or speaks for others' things, changes nothing", async () => {
  const { services, join } = await startLobby();
  const ada = await join('Ada');
  const socket = new WebSocket(`${services.url.replace('http', 'ws')}/play/lobbies`);
  await new Promise((resolve) => socket.once('open', resolve));
  const send = (message: unknown) => socket.send(JSON.stringify(message));
  send({ do: 'enter', game: 'harbour', name: 'Mallory' });
  send({ do: 'quickJoin' });
  await expect.poll(() => ada.run('multiplayer.getPlayersInLobbyCount()')).toBe(2);
  const fields = { x: 999, layer: '', forces: 5, container: null, getX: 7, ['__proto__']: {} };
  const values = { fields, variables: [], behaviors: { Shared: 3, Nothing: {} } };
  const boat = { object: 'Boat', owner: 2, values };
  const tell = (states: unknown) =>
    send({ do: 'send', data: { kind: 'state', content: { scene: 'Harbour', isWhole: true, states } } });
  for (const nonsense of [
    null,
    7,
    [],
    { kind: 'state' },
    { kind: 'custom', content: 3 },
    { kind: 'constructor' },
  ])
    send({ do: 'send', data: nonsense });
  tell(null);
  tell({
    objects: { states: { 'the-boat': boat, '2:1:x': { object: 'Nothing', owner: 2 }, '1:1:x': boat } },
  });
  tell({
    objects: { states: [], deleted: ['the-boat', {}] },
    variables: { 'game/Score': 99 },
    scenes: { names: ['Sea'] },
  });
  // Its own are its own, but only with values that make sense.
  tell({
    objects: {
      states: {
        '2:2:x': { object: 'Crab', owner: 2, values: { ...values, fields: { ...fields, y: 'no' } } },
      },
    },
  });
  await expect.poll(() => ada.run(xOf('Crab'))).toEqual([999]);
  expect(
    await ada.run(
      `[find('Crab')[0].getY() + find('Crab')[0].getForceX(), ${xOf('Boat')}, score.getAsNumber(), scene.getName()]`,
    ),
  ).toEqual([0, [10], 0, 'Harbour']);
  socket.close();
  await expect.poll(() => ada.run(xOf('Crab'))).toEqual([]);
  expect(ada.messages).toEqual([]);
});
