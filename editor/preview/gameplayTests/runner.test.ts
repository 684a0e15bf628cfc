// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type {
  PreviewDebuggerMessage,
  PreviewDebuggerServer,
  PreviewDebuggerServerCallbacks,
} from '../PreviewDebuggerServer';
import { gameplayTestFrameStore, getGameplayTestProcessNumber } from './frameState';
import {
  type GameplayTestsRunOptions,
  type GameplayTestToRun,
  isGameplayTestRunning,
  runGameplayTests,
  setGameplayTestsRunnerHost,
  stopGameplayTests,
} from './runner';

// Has to be in place before beforeEach creates a project from it.
vi.stubGlobal('vn', createCoreLibrary());

const id = 'gameplay-test-frame';
const listeners = new Set<PreviewDebuggerServerCallbacks>();
/**
 * Holds one number per launch, read while launching, to tell whether a second game got a process
 * of its own.
 */
let processNumbers: number[];
const launchPreview = vi.fn(async () => {
  processNumbers.push(getGameplayTestProcessNumber());
  return true;
});
const answer = (parsedMessage: PreviewDebuggerMessage) => {
  // Goes through a copy, as an answer can make a listener unregister itself during the loop.
  for (const listener of [...listeners]) listener.onHandleParsedMessage?.({ id, parsedMessage });
};
let requests: PreviewDebuggerMessage[];
let project: Project;

/** The source of a test is the status that this game answers with; it never answers "silent". */
const server: Partial<PreviewDebuggerServer> = {
  getExistingDebuggerIds: () => [id],
  registerCallbacks(callbacks) {
    listeners.add(callbacks);
    return () => listeners.delete(callbacks);
  },
  sendMessage(_id, message) {
    const { command, messageId, payload } = message;
    // Answered at once, so the boot ends with the first poll, 300 ms after the launch.
    if (command === 'getStatus') answer({ command: 'status' });
    if (command !== 'gameplayTest.run') return;
    requests.push(message);
    const { source } = payload as { source: string };
    // An answer with the id of another test comes first. The ids of real requests start at 1, so
    // it must be ignored; otherwise the tests would end as failed.
    answer({ command: 'gameplayTest.result', messageId: 'gameplay-test-0', payload: { status: 'failed' } });
    // Ends the loading, so a silent test is measured against its own limit from here on.
    answer({ command: 'gameplayTest.progress', messageId, payload: { isLoading: false, frame: 1 } });
    // The errors are no list here and are read as an empty one, so the result has a status without
    // a message.
    if (source !== 'silent')
      answer({
        command: 'gameplayTest.result',
        messageId,
        payload: { status: source, framesExecuted: 7, errors: 3 },
      });
  },
};

beforeEach(() => {
  vi.useFakeTimers();
  requests = [];
  processNumbers = [];
  launchPreview.mockClear();
  project = new vn.Project();
  // The one test that the project holds; other entries bring their own source or find none.
  project.getTests().insertNewTest('Stored', 0).setSource('passed');
  setGameplayTestsRunnerHost({
    getPreviewLauncher: () => ({
      launchPreview,
      canDoNetworkPreview: () => false,
      getPreviewDebuggerServer: () => server as PreviewDebuggerServer,
    }),
    onTestsRunFinished() {},
  });
});
afterEach(() => {
  vi.useRealTimers();
  // Takes back the faked visibility, or the next test would start in a hidden document.
  vi.restoreAllMocks();
});

const scope = { type: 'project' } as const;
/**
 * A string is short for a test whose name and source are both that status.
 */
const start = (tests: (string | GameplayTestToRun)[], options?: GameplayTestsRunOptions) =>
  runGameplayTests({
    project,
    options,
    tests: tests.map((test) => (typeof test === 'string' ? { scope, testName: test, source: test } : test)),
  });

/**
 * Runs the timers until the batch ends, then checks that no run is active and no listener is left.
 * Each result becomes its status followed by its errors.
 */
async function finish(running: ReturnType<typeof start>): Promise<string[]> {
  await vi.runAllTimersAsync();
  const results = await running;
  expect([isGameplayTestRunning(), listeners.size]).toEqual([false, 0]);
  return results.map(({ status, errors }) => [status, ...errors].join(': '));
}

/**
 * The state changes before the event is sent, since the listeners read it again while they handle
 * the event.
 */
function setHidden(isHidden: boolean): void {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(isHidden ? 'hidden' : 'visible');
  document.dispatchEvent(new Event('visibilitychange'));
}

// The entries take different ways to a source: stored, missing by name, missing by scope, null,
// and given. The unknown status of the last one is read as an error.
test('each entry gets its own result from one preview, and stored tests their last run', async () => {
  const running = start([
    { scope, testName: 'Stored' },
    { scope, testName: 'Gone' },
    { scope: { type: 'extension', extensionName: 'Kit' }, testName: 'Any' },
    { scope, testName: 'Empty', source: null },
    'nonsense',
  ]);
  expect(await finish(running)).toEqual([
    'passed',
    'error: No test named "Gone" in the project.',
    'error: The scope (the extension "Kit") does not exist in the project.',
    'error: No source found.',
    'error',
  ]);
  // Entries without a source don't make the game start again.
  expect(launchPreview).toHaveBeenCalledOnce();
  const stored = project.getTests().getTest('Stored');
  // 7 is the number of frames that the fake game reports.
  expect([stored.getLastRunStatus(), stored.getLastRunFramesExecuted()]).toEqual(['passed', 7]);
});

// A timeoutMs of 0 counts as not set and gives 30000, while a speed factor raises this default to
// 300000. maxScreenshots is 0 unless screenshots are on.
test.each<[GameplayTestsRunOptions, object]>([
  [{ timeoutMs: 0 }, { timeoutMs: 30_000, maxScreenshots: 0 }],
  [
    { speedFactor: 4, screenshots: 'on' },
    { timeoutMs: 300_000, speedFactor: 4 },
  ],
  [
    { speedFactor: 1, timeoutMs: 5000 },
    { timeoutMs: 5000, speedFactor: 1, maxScreenshots: 0 },
  ],
])('the options %o reach the game', async (options, expected) => {
  await finish(start(['passed'], options));
  expect(requests[0]!.payload).toEqual({
    testName: 'passed',
    source: 'passed',
    loadingTimeoutMs: 300_000,
    stateInspectors: { behaviors: {}, objects: {} },
    freezeWhenFinished: true,
    ...expected,
  });
});

// The 40000 ms are the default limit of 30000 plus the margin of 10000. The silent game counts as
// lost, so the second test needs another launch.
test('a game that falls silent fails its test, and is launched again for the next', async () => {
  expect(await finish(start(['silent', 'passed']))).toEqual([
    expect.stringMatching(/^error: No result .* after 40000ms - /),
    'passed',
  ]);
  expect(launchPreview).toHaveBeenCalledTimes(2);
  // The frozen game would freeze the next one in its process.
  expect(new Set(processNumbers).size).toBe(2);
});

// The first run uses the 90000 ms of the stored test, and the second replaces them with the 5000
// ms of its options.
test('a test keeps its own limit unless the run has one', async () => {
  project.getTests().getTest('Stored').setTimeoutMs(90_000);
  await finish(start([{ scope, testName: 'Stored' }]));
  await finish(start([{ scope, testName: 'Stored' }], { timeoutMs: 5000 }));
  expect(requests.map(({ payload }) => (payload as { timeoutMs: number }).timeoutMs)).toEqual([90_000, 5000]);
});

// After 100 ms the first poll is still to come, so no test has started. After 1000 ms the silent
// test is running, and it ends 3 seconds after the stop because no answer comes.
test.each([
  ['boots', 100, /not run/],
  ['is frozen', 1000, /no longer answered/],
])('a stop while the game %s ends this batch, but not the one that waits', async (_, delay, reason) => {
  const [first, second] = [start(['silent', 'passed']), start(['passed'])];
  await vi.advanceTimersByTimeAsync(delay);
  stopGameplayTests();
  expect(await finish(first)).toEqual([
    expect.stringMatching(reason),
    expect.stringMatching(/^stopped: .*not run/),
  ]);
  // The stop reached only the running batch, so the one that waited still gets its launch and its
  // result.
  expect(await finish(second)).toEqual(['passed']);
});

test('whoever asked for a batch can stop it, running or waiting, and no other', async () => {
  const sendMessage = vi.spyOn(server, 'sendMessage');
  const [first, second] = [new AbortController(), new AbortController()];
  const startWith = (source: string, signal?: AbortSignal) =>
    runGameplayTests({ project, tests: [{ scope, testName: source, source }], signal });
  const batches = [
    startWith('silent', first.signal),
    startWith('passed', second.signal),
    startWith('passed'),
  ];
  await vi.advanceTimersByTimeAsync(1000);
  // This batch is still waiting, so its end must not send a stop to the game, which is running the
  // test of another batch.
  second.abort();
  await vi.advanceTimersByTimeAsync(1000);
  expect(sendMessage).not.toHaveBeenCalledWith(id, { command: 'gameplayTest.stop' });
  first.abort();
  // The game ends the test by itself, unless it is frozen.
  expect(sendMessage).toHaveBeenCalledWith(id, { command: 'gameplayTest.stop' });
  await vi.runAllTimersAsync();
  const results = (await Promise.all(batches)).flat();
  expect(results.map(({ status }) => status)).toEqual(['stopped', 'stopped', 'passed']);
});

test('a hidden editor pauses the run instead of failing it', async () => {
  const running = start(['silent', 'passed']);
  await vi.advanceTimersByTimeAsync(1000);
  // Only the second absence counts: 1000 ms is within the 1500 that are ignored, so the notice
  // shows 20000.
  for (const hiddenMs of [1000, 20_000]) {
    setHidden(true);
    await vi.advanceTimersByTimeAsync(hiddenMs);
    setHidden(false);
  }
  expect(gameplayTestFrameStore.getState().hiddenPause).toEqual({
    pausedMs: 20_000,
    isRunInterrupted: false,
  });
  setHidden(true);
  await finish(running);
  // The hidden game is given up after 300000 ms, which makes 320000 with the earlier 20000. The
  // second test isn't sent at all and gets the same stall.
  expect(await running).toMatchObject(Array(2).fill({ status: 'paused', hiddenStallMs: 320_000 }));
  expect(gameplayTestFrameStore.getState().hiddenPause?.isRunInterrupted).toBe(true);
});

test('a failed launch makes the tests unavailable', async () => {
  // runBatch logs the failure, which would otherwise show up in the output of the tests.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  launchPreview.mockRejectedValueOnce(new Error('The disk is full.'));
  expect(await finish(start(['passed']))).toEqual([
    'unavailable: The game preview could not be started: The disk is full.',
  ]);
});

test('a batch that outlives its project stores nothing and skips the rest', async () => {
  // The game reports progress before its result, so the project is deleted while the first test
  // runs. That test keeps its result, and the second one is never sent.
  const running = start([{ scope, testName: 'Stored' }, 'passed'], { onProgress: () => project.delete() });
  expect(await finish(running)).toEqual(['passed', expect.stringMatching(/^stopped/)]);
});
