/*
 * Launches the game preview, sends it the tests of a batch in order, and turns whatever happens
 * into one result per entry. runBatch lets runEntries read the sources, start the game when none
 * is ready, and hand each test that has a source to runOneGameplayTest. The results list only
 * grows at its end, so its length tells which entries still lack a result; fillResults relies on
 * this when the batch pauses, stops or fails. isGameReady carries over from one test to the next
 * whether the game can be used again.
 */
import type { Project } from '@core/library';
import {
  findGameplayTest,
  type GameplayTestReference,
  getGameplayTestScopeDisplayName,
  getGameplayTestsContainer,
} from '@editor/project/items/gameplayTests';
import { ProductConfig } from '@foundation/ProductConfig';
import {
  abandonGameplayTestGame,
  closeGameplayTestFrame,
  type GameplayTestFrameRunStatus,
  setGameplayTestFrameRunStatus,
} from '../frameState';
import { type GameplayTestResult, makeGameplayTestResult } from '../results';
import type { GameplayTestsBatch, GameplayTestsRunOptions, GameplayTestToRun } from '../runner';
import { getGameplayTestStateInspectors } from '../stateInspectors';
import { makePausedResult, runOneGameplayTest } from './runOneGameplayTest';
import { waitForGameplayTestFrameBoot } from './waitForGameplayTestFrameBoot';

/**
 * Marks a failed launch, so that runBatch reports the remaining tests as unavailable instead of as
 * errors.
 */
class PreviewUnavailableError extends Error {
  constructor(cause: unknown) {
    const { productName } = ProductConfig;
    // The cause can be any value, even null, so it is recognized by its name alone.
    const reason =
      (cause as Error | null)?.name === 'QuotaExceededError'
        ? `the browser storage used by ${productName} is full, so the files of the game could not be stored. No preview nor gameplay test can run until the user frees this storage (in the site settings of the browser) and reloads ${productName}.`
        : getMessage(cause);
    super(`The game preview could not be started: ${reason}`, { cause });
  }
}

const getMessage = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** What the requests of all tests of a batch have in common. */
const makeSettings = (project: Project, options: GameplayTestsRunOptions) => ({
  loadingTimeoutMs: options.loadingTimeoutMs || 300_000,
  stateInspectors: getGameplayTestStateInspectors(project),
  freezeWhenFinished: true as const,
  ...(options.speedFactor ? { speedFactor: options.speedFactor } : {}),
  ...(options.screenshots === 'on' ? {} : { maxScreenshots: 0 }),
});

/**
 * The limit of the run comes first, then the test's own, then the default. A 0 counts as not set:
 * timeoutMs 0 with a test limit of 90000 gives 90000.
 */
const getTimeoutMs = (
  project: Project,
  entry: GameplayTestReference,
  { timeoutMs, speedFactor }: GameplayTestsRunOptions,
): number =>
  timeoutMs || findGameplayTest(project, entry)?.getTimeoutMs() || (speedFactor ? 300_000 : 30_000);

function findSource(project: Project, entry: GameplayTestToRun): { source: string } | { error: string } {
  const { scope, testName, source } = entry;
  // A source in the entry wins over the stored one. Null is an error right away, and only
  // undefined leads to the lookup in the project.
  if (source !== undefined) return source === null ? { error: 'No source found.' } : { source };
  const scopeName = getGameplayTestScopeDisplayName(scope);
  if (!getGameplayTestsContainer(project, scope))
    return { error: `The scope (${scopeName}) does not exist in the project.` };
  const test = findGameplayTest(project, entry);
  return test ? { source: test.getSource() } : { error: `No test named "${testName}" in ${scopeName}.` };
}

/** Not an edit: running a test doesn't make the project unsaved. */
function storeGameplayTestLastRun(
  project: Project,
  entry: GameplayTestReference,
  result: GameplayTestResult,
): void {
  // An entry that brings its own source may have no stored test.
  const test = findGameplayTest(project, entry);
  if (!test) return;
  test.setLastRunStatus(result.status);
  test.setLastRunAt(Date.now());
  test.setLastRunDurationMs(result.durationMs);
  test.setLastRunFramesExecuted(result.framesExecuted);
}

/** Runs tests one after the other in one preview. Never rejects: each entry gets a result. */
export async function runBatch(batch: GameplayTestsBatch, stop: AbortSignal): Promise<GameplayTestResult[]> {
  const { project, tests, previewLauncher, previewDebuggerServer: server, options = {} } = batch;
  const results: GameplayTestResult[] = [];
  const fillResults = (make: (testName: string) => GameplayTestResult) =>
    results.push(...tests.slice(results.length).map(({ testName }) => make(testName)));
  // A deleted project ends the batch just as the signal does.
  const isStopped = () => stop.aborted || !project.isAlive;
  // Builds the whole status each time, so the frame and the duration go back to null unless the
  // changes hold them.
  const showStatus = (testIndex: number, changes?: Partial<GameplayTestFrameRunStatus>) =>
    setGameplayTestFrameRunStatus({
      testName: tests[testIndex]!.testName,
      status: 'launching',
      frame: null,
      durationMs: null,
      testIndex,
      testsCount: tests.length,
      ...changes,
    });
  let isGameReady = false;
  // Stays false when no entry has a source, and the frame is then closed at the end.
  let hasTestStarted = false;

  async function startGame(testIndex: number): Promise<void> {
    closeGameplayTestFrame();
    showStatus(testIndex);
    await previewLauncher
      .launchPreview({
        project,
        sceneName: project.getFirstLayout(),
        numberOfWindows: 0,
        isForGameplayTest: true,
      })
      .catch((error) => {
        // Only the launch is wrapped. A boot that takes too long keeps its own error, and the
        // tests then end as 'error'.
        throw new PreviewUnavailableError(error);
      });
    // This also resolves when the batch is stopped, so the caller must check isStopped before it
    // uses the game.
    await waitForGameplayTestFrameBoot(server, stop).catch((error) => {
      abandonGameplayTestGame();
      throw error;
    });
  }

  async function runEntries(): Promise<void> {
    const settings = makeSettings(project, options);
    // Read before the first test, so an edit of a source during the run doesn't reach the tests
    // that follow.
    const sources = tests.map((entry) => findSource(project, entry));
    for (const [index, entry] of tests.entries()) {
      // The game starts again after a test that froze it, which must not take the next ones down with it.
      if (!isGameReady && !isStopped()) await startGame(index);
      // Must come before isGameReady is set: a stop during the boot leaves it false, and the frame
      // is then closed at the end.
      if (isStopped()) return;
      isGameReady = true;
      const { testName } = entry;
      const found = sources[index]!;
      if ('error' in found) {
        results.push(makeGameplayTestResult(testName, 'error', found.error));
        continue;
      }
      options.onTestStarted?.(entry);
      hasTestStarted = true;
      showStatus(index);
      const { result, isGameLost } = await runOneGameplayTest(
        server,
        { testName, ...found, timeoutMs: getTimeoutMs(project, entry, options), ...settings },
        stop,
        (frame) => {
          showStatus(index, { status: 'running', frame });
          options.onProgress?.(entry, frame);
        },
      );
      isGameReady = !isGameLost;
      if (isGameLost) abandonGameplayTestGame();
      results.push(result);
      // The project can be deleted while the test runs; the result is still returned.
      if (project.isAlive) storeGameplayTestLastRun(project, entry, result);
      showStatus(index, {
        status: result.status,
        frame: result.framesExecuted,
        durationMs: result.durationMs,
      });
      // The remaining tests get the same pause instead of being sent to a game that the browser
      // holds back. The fillResults after runEntries then finds no entry left.
      if (result.status === 'paused')
        return void fillResults((name) => makePausedResult(name, result.hiddenStallMs));
    }
  }

  try {
    if (!isStopped()) await runEntries();
    fillResults((name) =>
      makeGameplayTestResult(name, 'stopped', 'The test was not run because the run was stopped.'),
    );
  } catch (error) {
    const isUnavailable = error instanceof PreviewUnavailableError;
    const message = isUnavailable ? error.message : `Unable to run the gameplay tests: ${getMessage(error)}`;
    console.error(`[GameplayTestRunner] ${message}`, error);
    fillResults((name) => makeGameplayTestResult(name, isUnavailable ? 'unavailable' : 'error', message));
  }
  // A frozen game would keep a core busy for as long as its frame is open.
  if (!hasTestStarted || !isGameReady || options.closeFrameWhenFinished) closeGameplayTestFrame();
  return results;
}
