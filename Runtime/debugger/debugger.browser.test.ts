import type { GameData } from '@core/tables/savedFormat';
import { drawing } from '@core/testing/drawing';
import { closeBrowser, type OpenedPage } from '@core/testing/openPage';
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest';
import { DebuggerServer } from '../../app/debuggerServer';
import type { ScriptFile } from '../engine';
import type { RuntimeOptions } from '../options';
import { getColors } from '../testing/getColors';
import { openGame } from '../testing/openGame';

interface Message {
  command: string;
  payload?: never;
}

/** The editor's side, with its real server. */
class Editor {
  private constructor(
    private readonly server: DebuggerServer,
    private readonly received: Message[],
  ) {}
  static async start(): Promise<Editor> {
    const received: Message[] = [];
    const ignore = () => {};
    const log = { info: ignore, warn: ignore, error: ignore } as never;
    let connectionsCount = 0;
    const server = await DebuggerServer.start(
      1,
      {
        makeId: () => `preview-ws-${connectionsCount++}`,
        onMessage: ({ message }) => received.push(JSON.parse(message)),
        onError: ignore,
        onConnectionOpen: ignore,
        onConnectionClose: ignore,
        onConnectionError: ignore,
      },
      log,
    );
    return new Editor(server, received);
  }
  getOptions(): RuntimeOptions {
    const { address, port, token } = this.server.getAddress();
    return {
      isPreview: true,
      debuggerConnection: { kind: 'webSocket', address, port: String(port), token },
    };
  }
  /** Waits for the connection, which may open after the game has started. */
  async send(message: object, id = 'preview-ws-0'): Promise<void> {
    await expect.poll(() => this.sendTo(id, message)).toBe(undefined);
  }
  /** Returns the errors. */
  sendTo(id: string, message: object): Promise<string | undefined> {
    return this.server.send({ id, message: JSON.stringify(message) });
  }
  /** The payload of the next message with that command. */
  async next(command: string, isIt: (payload: never) => boolean = () => true): Promise<never> {
    const find = () => this.received.findIndex((m) => m.command === command && isIt(m.payload as never));
    await expect.poll(find).toBeGreaterThanOrEqual(0);
    return this.received.splice(0, find() + 1).at(-1)?.payload as never;
  }
  close(): void {
    this.server.close();
  }
}

const image = (name: string) => ({
  kind: 'image',
  name,
  file: drawing(20, 20, '<rect width="20" height="20"/>'),
});
const makeGame = (): GameData => ({
  properties: { name: 'Ducks' },
  variables: [{ name: 'Lives', type: 'number', value: 3 }],
  resources: { resources: [image('duck')] },
  layouts: [
    {
      name: 'Pond',
      usedResources: [{ name: 'duck' }],
      variables: [{ name: 'Score', type: 'number', value: 0 }],
      objects: [
        { name: 'Duck', type: 'Sprite', animations: [{ directions: [{ sprites: [{ image: 'duck' }] }] }] },
        { name: 'Frog', type: 'Sprite' },
      ],
      layers: [{ name: '' }],
      instances: [
        { name: 'Duck', persistentUuid: 'first', x: 10, y: 10 },
        { name: 'Duck', persistentUuid: 'second', x: 50, y: 10 },
      ],
    },
    { name: 'Lake', usedResources: [] },
  ],
  externalLayouts: [
    { name: 'Frogs', associatedLayout: 'Pond', instances: [{ name: 'Frog', persistentUuid: 'frog', x: 5 }] },
  ],
});
/** Its first duck swims away from where the editor put it. */
const swim = (speed: number) => `vnrt.registerSceneCode('Pond', (scene) => () => {
  const [duck] = scene.getLivingObjects('Duck');
  duck?.setX(duck.getX() + ${speed});
});`;

let editor: Editor;
let game: OpenedPage;
beforeEach(async () => {
  editor = await Editor.start();
  const options = {
    ...editor.getOptions(),
    externalLayoutName: 'Frogs',
    scriptFiles: [{ path: 'pond.js', hash: 1 }],
  };
  game = await openGame({
    data: makeGame(),
    options,
    code: swim(1),
    scripts: ['vnrt-debugger.js'],
    files: { 'pond.js': swim(0) },
  });
});
afterEach(async () => {
  await game.close();
  editor.close();
});
afterAll(closeBrowser);

test('the debugger sees a paused game, changes its fields, calls its methods and measures it', async () => {
  expect(await editor.next('status')).toMatchObject({
    isPaused: false,
    isInGameEdition: false,
    sceneName: 'Pond',
  });

  await editor.send({ command: 'pause' });
  expect(await editor.next('status')).toMatchObject({ isPaused: true });
  const dump: never = await editor.next('dump');
  expect(dump).toMatchObject({
    _variables: { _variables: { items: { Lives: { _type: 'number', _value: 3 } } } },
    _sceneStack: { _stack: [{ _instances: { items: { Duck: [{ x: expect.any(Number), y: 10 }, {}] } } }] },
  });

  const duck = ['_sceneStack', '_stack', '0', '_instances', 'items', 'Duck', '1'];
  await editor.send({ command: 'set', path: [...duck, 'y'], newValue: 70 });
  await editor.send({ command: 'call', path: [...duck, 'setAngle'], args: [45] });
  const layer = ['_sceneStack', '_stack', '0', '_layers', 'items', ''];
  await editor.send({ command: 'call', path: [...layer, 'setCameraZ'], args: [300] });
  await editor.send({ command: 'set', path: [...layer, 'camera3D', 'fieldOfView'], newValue: 90 });
  await editor.send({ command: 'refresh' });
  expect(await editor.next('dump')).toMatchObject({
    _sceneStack: {
      _stack: [
        {
          _instances: { items: { Duck: [{}, { y: 70, angle: 45 }] } },
          _layers: { items: { '': { _zoomFactor: expect.closeTo(1) } } },
        },
      ],
    },
  });

  await editor.send({ command: 'play' });
  await editor.send({ command: 'profiler.start' });
  await editor.next('profiler.started');
  await game.page.evaluate('new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))');
  await editor.send({ command: 'profiler.stop' });
  const output: { framesAverageMeasures: { time: number; subsections: object }; stats: object } =
    await editor.next('profiler.output');
  expect(output.stats).toMatchObject({ framesCount: expect.any(Number) });
  expect(Object.keys(output.framesAverageMeasures.subsections)).toContain('Events');
});

test('the console and errors reach the editor, and a failed command leaves the game running', async () => {
  await game.page.evaluate(() => console.warn('Careful', { depth: 2 }));
  expect(await editor.next('console.log', ({ message }) => message === 'Careful {"depth":2}')).toMatchObject({
    type: 'warning',
    internal: false,
  });
  await editor.send({ command: 'call', path: ['nothing', 'here'], args: [] });
  expect(await editor.next('console.log')).toMatchObject({ type: 'error' });
  await game.page.evaluate('gamePage.game.render = () => { throw new Error("The screen is gone") }');
  expect(await editor.next('game.crashed')).toMatchObject({ exception: { message: 'The screen is gone' } });
});

test('a hot reload changes what the editor changed and keeps what players did', async () => {
  const hasSwum = "gamePage.game.getSceneStack().getCurrentScene().getObjects('Duck')[0].getX() > 10";
  await game.page.waitForFunction(hasSwum);
  await game.page.evaluate(`{
    const { game } = gamePage;
    game.getVariables().get('Lives').setNumber(1);
    game.getSceneStack().getCurrentScene().getVariables().get('Score').setNumber(40);
  }`);
  const projectData = makeGame();
  const [scene] = projectData.layouts!;
  projectData.variables = [
    { name: 'Lives', type: 'number', value: 5 },
    { name: 'Level', type: 'number', value: 2 },
  ];
  scene!.r = 200;
  projectData.resources!.resources!.push(image('reed'));
  scene!.usedResources!.push({ name: 'reed' });
  scene!.instances = [
    { name: 'Duck', persistentUuid: 'first', x: 10, y: 90 },
    { name: 'Duck', persistentUuid: 'third', x: 300, y: 10 },
  ];
  projectData.externalLayouts![0]!.instances = [
    { name: 'Frog', persistentUuid: 'frog', x: 25 },
    { name: 'Frog', persistentUuid: 'tadpole', x: 45 },
  ];
  const runtimeGameOptions = { ...editor.getOptions(), scriptFiles: [{ path: 'pond.js', hash: 2 }] };
  await editor.send({
    command: 'hotReload',
    payload: { shouldReloadResources: false, projectData, runtimeGameOptions },
  });
  expect(await editor.next('hotReloader.logs')).toEqual({
    isInGameEdition: false,
    logs: [{ kind: 'info', message: 'Loaded pond.js again.' }],
  });

  const readState = () =>
    game.page.evaluate(`(() => {
      const { game } = gamePage;
      const scene = game.getSceneStack().getCurrentScene();
      return {
        lives: game.getVariables().get('Lives').getAsNumber(),
        level: game.getVariables().get('Level').getAsNumber(),
        score: scene.getVariables().get('Score').getAsNumber(),
        background: scene.backgroundColor >> 16,
        images: game.resources.getLoadedNames(),
        ducks: scene.getObjects('Duck').map((duck) => [duck.getX(), duck.getY()]),
        frogs: scene.getObjects('Frog').map((frog) => frog.getX()),
      };
    })()`) as Promise<{ ducks: [number, number][]; frogs: number[] }>;
  const state = await readState();
  expect(state).toMatchObject({ lives: 1, level: 2, score: 40, background: 200, images: ['duck', 'reed'] });
  expect(state.frogs, 'the preview started from their external layout').toEqual([25, 45]);
  const [[swum], ...others] = state.ducks as [[number, number], ...[number, number][]];
  expect(swum, 'it has swum since it was put at 10').toBeGreaterThan(10);
  expect(state.ducks[0]?.[1]).toBe(90);
  expect(others).toEqual([[300, 10]]);
  await game.page.waitForTimeout(100);
  expect((await readState()).ducks[0]?.[0], 'the new code no longer moves it').toBe(swum);
});

test('a game plays on after hot reloads that follow each other closely', async () => {
  const payload = {
    shouldReloadResources: true,
    projectData: makeGame(),
    runtimeGameOptions: editor.getOptions(),
  };
  await editor.send({ command: 'hotReload', payload });
  await editor.send({ command: 'hotReload', payload });
  await editor.next('hotReloader.logs');
  await editor.next('hotReloader.logs');
  await editor.send({ command: 'getStatus' });
  expect(await editor.next('status')).toMatchObject({ isPaused: false });
});

test('sprites and effects show the old images until the changed ones have loaded', async () => {
  const makePond = (version: string): GameData => {
    const data = makeGame();
    const shift = {
      name: 'Shift',
      effectType: 'Effects::Displacement',
      doubleParameters: { scaleX: 20, scaleY: 0 },
      stringParameters: { displacementMapTexture: 'map' },
    };
    Object.assign(data.layouts![0]!.objects![0]!, { effects: [shift] });
    data.resources!.resources = ['duck', 'map'].map((name) => ({
      kind: 'image',
      name,
      file: `${name}-${version}.svg`,
    }));
    data.layouts![0]!.usedResources!.push({ name: 'map' });
    return data;
  };
  const draw = (left: string, right: string) =>
    `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20">
      <path fill="${left}" d="M0 0h10v20H0z"/><path fill="${right}" d="M10 0h10v20H10z"/>
    </svg>`;
  const pond = await openGame({
    data: makePond('old'),
    options: editor.getOptions(),
    scripts: ['vnrt-debugger.js', 'Extensions/Effects/displacement-pixi-filter.js'],
    files: {
      'duck-old.svg': draw('#f00', '#f00'),
      'map-old.svg': draw('#808080', '#808080'),
      'duck-new.svg': draw('#f00', '#00f'),
      // Moves what is at the right to the left.
      'map-new.svg': draw('#fff', '#fff'),
    },
  });
  const look = () => getColors(pond, [[13, 20]]);
  expect(await look()).toEqual(['#ff0000']);
  const seenMeanwhile: string[] = [];
  await pond.page.route('**/*-new.svg', async (route) => {
    // Some objects look up their images in every frame, others once they are changed.
    await pond.page.evaluate('gamePage.game.showAgain()');
    seenMeanwhile.push(...(await look()));
    await route.continue();
  });
  const payload = {
    shouldReloadResources: false,
    projectData: makePond('new'),
    runtimeGameOptions: editor.getOptions(),
  };
  await expect.poll(() => editor.sendTo('preview-ws-1', { command: 'hotReload', payload })).toBe(undefined);
  await editor.next('hotReloader.logs');
  await expect.poll(look).toEqual(['#0000ff']);
  expect(seenMeanwhile).toEqual(['#ff0000', '#ff0000']);
  expect(pond.messages).toEqual([]);
  await pond.close();
});

test('a scene that was preloaded gets what the editor has put there since', async () => {
  await game.page.waitForFunction(`gamePage.game.resources.isSceneLoaded(gamePage.game.findScene('Lake'))`);
  const projectData = makeGame();
  projectData.resources!.resources!.push(image('lily'));
  projectData.layouts![1]!.usedResources = [{ name: 'lily' }];
  await editor.send({
    command: 'hotReload',
    payload: { shouldReloadResources: false, projectData, runtimeGameOptions: editor.getOptions() },
  });
  await editor.next('hotReloader.logs');
  await game.page.evaluate("gamePage.game.getSceneStack().replace('Lake')");
  await game.page.waitForFunction("gamePage.game.getSceneStack().getCurrentScene()?.getName() === 'Lake'");
  expect(await game.page.evaluate('gamePage.game.resources.getLoadedNames()')).toContain('lily');
});

test('the first 3D object requires a restart, like a changed JavaScript file of an extension', async () => {
  const scriptFiles = [
    { path: 'pond.js', hash: 1 },
    { path: 'vnrt-3d.js', hash: 0 },
  ];
  const payload = {
    shouldReloadResources: false,
    isRestartNeeded: true,
    projectData: makeGame(),
    runtimeGameOptions: { ...editor.getOptions(), scriptFiles },
  };
  await editor.send({ command: 'hotReload', payload });
  expect(await editor.next('hotReloader.logs')).toMatchObject({
    logs: [{ kind: 'error' }, { kind: 'error' }, { kind: 'info' }],
  });
});

test('what is undone after an update that failed halfway leaves the game, too', async () => {
  const update = async (...scriptFiles: ScriptFile[]) => {
    const runtimeGameOptions = { ...editor.getOptions(), scriptFiles };
    const payload = { shouldReloadResources: false, projectData: makeGame(), runtimeGameOptions };
    await editor.send({ command: 'hotReload', payload });
    return editor.next('hotReloader.logs');
  };
  const loadedAgain = { kind: 'info', message: 'Loaded pond.js again.' };
  expect(await update({ path: 'pond.js', hash: 2 }, { path: 'missing.js', hash: 1 })).toMatchObject({
    logs: [loadedAgain, { kind: 'fatal' }],
  });
  expect(await update({ path: 'pond.js', hash: 1 })).toMatchObject({ logs: [loadedAgain] });
});

test("a game on the editor's computer reaches it without the network that it had", async () => {
  const options = editor.getOptions();
  Object.assign(options.debuggerConnection!, { address: '192.0.2.1' });
  const local = await openGame({ data: makeGame(), options, scripts: ['vnrt-debugger.js'] });
  await local.page.goto(local.url.replace('127.0.0.1', 'play-1.localhost'));
  await editor.send({ command: 'getStatus' }, 'preview-ws-1');
  await local.close();
});

test('a connection without the token is refused, and the game still plays', async () => {
  const { address, port } = editor.getOptions().debuggerConnection as { address: string; port: string };
  const alone = await openGame({
    data: makeGame(),
    options: { debuggerConnection: { kind: 'webSocket', address, port, token: 'guessed' } },
    scripts: ['vnrt-debugger.js'],
  });
  expect(await editor.sendTo('preview-ws-1', { command: 'getStatus' })).toContain('does not exist');
  expect(await alone.page.evaluate('gamePage.game.getSceneStack().getCurrentScene().getName()')).toBe('Pond');
  await alone.close();
});

test('a game in an iframe of the editor responds through window messages', async () => {
  const options: RuntimeOptions = { debuggerConnection: { kind: 'windowMessage' }, isInGameEdition: true };
  const outer = await openGame({ data: makeGame(), options, scripts: ['vnrt-debugger.js'] });
  const status = await outer.page.evaluate(
    (url) =>
      new Promise((resolve) => {
        const frame = document.createElement('iframe');
        frame.src = `${url}?gameFrameLoadId=7`;
        frame.onload = () => frame.contentWindow?.postMessage({ command: 'pause' }, '*');
        window.addEventListener('message', ({ data }) => {
          const message = JSON.parse(data);
          if (message.command === 'status' && message.payload.isPaused) resolve(message.payload);
        });
        document.body.append(frame);
      }),
    outer.url,
  );
  expect(status).toMatchObject({ isInGameEdition: true, gameFrameLoadId: '7' });
  await outer.close();
});
