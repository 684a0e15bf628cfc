import { closeBrowser, type OpenedPage } from '@core/testing/openPage';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openGame } from '../testing/openGame';
import { smallGame, smallGameCode } from '../testing/smallGame';
import type { TestRequest, TestResult } from './messages';

let game: OpenedPage;
beforeAll(async () => {
  game = await openGame({
    data: {
      ...smallGame,
      layouts: [...smallGame.layouts!, { name: 'Menu', objects: [], usedResources: [] }],
    },
    code: `${smallGameCode}
      vnrt.registerSceneCode('Menu', () => () => { throw new Error('The menu is broken'); });`,
    options: { isPreview: true, debuggerConnection: { kind: 'windowMessage' } },
    scripts: [
      'vnrt-debugger.js',
      'vnrt-gameplay-tests.js',
      'Extensions/ExampleJsExtension/gameplaytesthelpers.js',
    ],
  });
  // The editor shows the game in a frame of its page.
  await game.page.setContent(`<iframe src="${game.url}" width="800" height="600"></iframe>`);
  await game.page.evaluate(() => {
    const page = window as unknown as { received: unknown[] };
    page.received = [];
    window.addEventListener('message', ({ data }) => page.received.push(JSON.parse(data)));
  });
  await game.page.frames()[1]?.waitForFunction('window.gamePage');
});
afterAll(async () => {
  await game.close();
  await closeBrowser();
});

let runs = 0;
interface Received {
  command: string;
  messageId?: string;
  payload: TestResult;
}
async function run(source: string, request: Partial<TestRequest> = {}, stopAfterMs?: number) {
  const messageId = `gameplay-test-${++runs}`;
  const payload: TestRequest = {
    testName: 'Test',
    source,
    timeoutMs: 20_000,
    loadingTimeoutMs: 20_000,
    maxScreenshots: 0,
    ...request,
  };
  const send = (message: object) =>
    game.page.evaluate((text) => {
      document.querySelector('iframe')?.contentWindow?.postMessage(JSON.parse(text), '*');
    }, JSON.stringify(message));
  await send({ command: 'gameplayTest.run', messageId, payload });
  if (stopAfterMs !== undefined) {
    await game.page.waitForTimeout(stopAfterMs);
    await send({ command: 'gameplayTest.stop' });
  }
  const received = () => game.page.evaluate('received') as Promise<Received[]>;
  const isResult = (message: Received) =>
    message.command === 'gameplayTest.result' && message.messageId === messageId;
  await expect.poll(async () => (await received()).some(isResult)).toBe(true);
  return (await received()).find(isResult)!.payload;
}

test('a test plays the game like a player, faster than one, and checks what happened', async () => {
  const result = await run(
    `harness.assert(harness.getObjects('Coin').length === 3, 'All coins are there');
    harness.pressKey('Right');
    const isDone = await harness.playUntil(() => harness.getObjects('Coin').length === 0, 20);
    harness.assert(isDone, 'All coins are collected');
    harness.assert(harness.getVariable('Score').getAsNumber() === 3, 'The score says so');
    harness.log('x ' + Math.round(harness.inspect(harness.getObject('Player')).IsAt));`,
    { stateInspectors: { objects: { Sprite: [{ name: 'IsAt', functionName: 'getX', kind: 'number' }] } } },
  );
  expect(result).toMatchObject({ status: 'passed', errors: [], warnings: [], testName: 'Test' });
  expect(result.assertions.map(({ passed }) => passed)).toEqual([true, true, true]);
  expect(result.gameTimeMs).toBeGreaterThan(2000);
  expect(result.eventLog.at(-1)?.event).toMatch(/^x 5\d\d$/);
});

test('objects and variables are logged with what they hold', async () => {
  const { eventLog, consoleLogs } = await run(
    `const [coin] = harness.getObjects('Coin');
    harness.log(coin);
    harness.log({ score: harness.getVariable('Score') });
    console.log([coin]);`,
  );
  const coin = expect.stringMatching(/"name":"Coin","x":\d/);
  expect(eventLog.slice(-2).map(({ event }) => event)).toEqual([coin, '{"score":0}']);
  expect(consoleLogs).toMatchObject([{ message: coin }]);
});

test('what may be missing counts as true like in JavaScript', async () => {
  const { assertions } = await run(
    `const found = [harness.getObjects('Player')[0], 'Level 2'.match(/\\d/), 1, 'a'];
    const missing = [harness.getObjects('Dragon')[0], 'Level'.match(/\\d/), 0, ''];
    for (const value of [...found, ...missing]) harness.assert(value, 'It is there');`,
  );
  expect(assertions.map(({ passed }) => passed)).toEqual([
    true,
    true,
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
});

test('a helper of an extension reads the game through the harness', async () => {
  const result = await run("harness.assert(harness.countExampleObjects() === 0, 'Coins are not counted')");
  expect(result).toMatchObject({ status: 'passed', errors: [] });
});

test('each test starts with a fresh game, with the same random numbers', async () => {
  const source = `await harness.playFrames(3);
    harness.log([harness.getObjects('Coin').length, harness.getVariable('Score').getAsNumber(), Math.random()].join());`;
  const [first, second] = [await run(source), await run(source)];
  expect(first.eventLog.at(-1)?.event).toMatch(/^3,0,0\./);
  expect(second.eventLog).toEqual(first.eventLog);
});

test('the log keeps what the script says, however often keys go up and down', async () => {
  const { eventLog } = await run(`harness.releaseKey('Left');
    for (let step = 0; step < 120; step++) await harness.holdKey('Right');
    harness.log('Arrived');`);
  const events = eventLog.map(({ event }) => event);
  expect(events.slice(0, 3)).toEqual([
    expect.stringContaining('starts'),
    'The key Right goes down',
    'The key Right goes up',
  ]);
  expect(events.at(-1)).toBe('Arrived');
});

test('the log says once that the game has ended itself', async () => {
  const { eventLog } = await run(`vnrt.evtTools.scene.stopGame(harness.getScene());
    await harness.playFrames(9);`);
  expect(eventLog.map(({ event }) => event)).toEqual([
    expect.stringContaining('starts'),
    'The game ended itself',
  ]);
});

test('a test finds nothing that another one stored, and leaves the saves of previews alone', async () => {
  const gameFrame = game.page.frames()[1]!;
  await gameFrame.evaluate("localStorage.setItem('vnrt-storage-Save', '{\"Level\":4}')");
  const source = `harness.assert(!vnrt.evtTools.storage.hasGroup('Save', 'Level'), 'Nothing is saved');
    vnrt.evtTools.storage.writeNumber('Save', 'Level', 2);
    harness.assert(vnrt.evtTools.storage.hasGroup('Save', 'Level'), 'It is saved');`;
  expect([await run(source), await run(source)]).toMatchObject([{ status: 'passed' }, { status: 'passed' }]);
  expect(await gameFrame.evaluate("localStorage.getItem('vnrt-storage-Save')")).toBe('{"Level":4}');
});

test.each([
  ['a false assertion', "harness.assert(false, 'Never')", 'failed', /^$/],
  [
    'a mistake in the script',
    "await harness.playFrames();\nharness.getObject('Dragon')",
    'error',
    /^Line 2: .*no instance of "Dragon"/,
  ],
  ['what is no JavaScript', '1;\nif (;\n2;', 'error', /^Line 2: SyntaxError/],
  [
    'a check without `await`',
    "\nharness.assert(harness.playUntil(() => false, 1), 'It waits')",
    'error',
    /^Line 2: A promise always counts as true/,
  ],
  [
    'a check without `()`',
    "harness.assert(harness.getScene().hasJustBegun, 'It begins')",
    'error',
    /^Line 1: A function always counts as true/,
  ],
  [
    'a check of a variable',
    "harness.assert(harness.getVariable('Score'), 'Won')",
    'error',
    /^Line 1: .*always/,
  ],
  [
    'a condition that is a list',
    "await harness.playUntil(() => harness.getObjects('Dragon'))",
    'error',
    /^Line 1: .*always/,
  ],
  [
    "what the script doesn't wait for",
    "async function check() {\n  await harness.playFrames(9);\n  harness.assert(false, 'Late');\n}\ncheck();",
    'error',
    /^Line 2: .*harness\.playFrames was running/,
  ],
  ['an error in the game', "await harness.goToScene('Menu')", 'error', /The menu is broken/],
])('%s has its own status, with a screenshot', async (_, source, status, error) => {
  const result = await run(source, { maxScreenshots: 3 });
  expect(result.status).toBe(status);
  expect(result.errors.join()).toMatch(error);
  expect(result.screenshots[0]).toMatchObject({
    width: 800,
    height: 600,
    jpegBase64: expect.stringMatching(/^\/9j/),
  });
});

test('a test times out, also when it awaits forever or never, and can be stopped', async () => {
  expect((await run('await new Promise(() => {})', { timeoutMs: 300 })).status).toBe('timeout');
  expect((await run('while (true) harness.getSceneName()', { timeoutMs: 300 })).status).toBe('timeout');
  expect((await run('while (true) await harness.playFrames()', {}, 200)).status).toBe('stopped');
});

test('in real time, a second takes a second, also after the game has loaded for a while', async () => {
  await game.page.frames()[1]!.evaluate(`{
    const { game } = gamePage;
    game.restart = async () => {
      await new Promise((resolve) => setTimeout(resolve, 300));
      delete game.restart;
      await game.restart();
    };
  }`);
  const result = await run('await harness.playSeconds(1)', { speedFactor: 1 });
  expect(result).toMatchObject({ status: 'passed', warnings: [expect.stringContaining('checked nothing')] });
  expect(result.durationMs - result.loadingMs).toBeGreaterThan(950);
});
