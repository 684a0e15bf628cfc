/*
 * Runs one test in the game of the frame by exchanging messages, and resolves with how it ended.
 * Four things can end the wait: a result, a closed connection, a silence that lasts too long, or a
 * stop that gets no answer in time. Whichever comes first calls finish, which removes the timers
 * and listeners so that the others can't follow. Progress messages and changes of visibility start
 * the timer for silence again.
 */
import { isDocumentHidden, onDocumentVisibilityChange } from '@foundation/browser/documentVisibility';
import { ProductConfig } from '@foundation/ProductConfig';
import { gameplayTestFrameDebuggerId, type PreviewDebuggerServer } from '../../PreviewDebuggerServer';
import { setGameplayTestFrameHiddenPause } from '../frameState';
import {
  type GameplayTestResult,
  makeGameplayTestResult,
  readGameplayTestResult,
  toFiniteNumber,
} from '../results';
import type { GameplayTestStateInspectors } from '../stateInspectors';
import { createHiddenStallTracker } from './hiddenStallTracker';

/** The game ends a test by itself; the editor only gives up this long after the budget. */
const budgetMarginMs = 10_000;
/**
 * How long a hidden game may be silent, whatever the limits of the request are.
 */
const hiddenLimitMs = 300_000;
/** A timer that is later than this was held back, and so was the game. */
const lateTimerMs = 2000;
/** A game that is stuck in a loop never answers a stop. */
const stopAnswerMs = 3000;

export interface GameplayTestRequest {
  testName: string;
  source: string;
  /**
   * Once the game is loaded, the editor accepts a silence of this plus budgetMarginMs. Until then,
   * loadingTimeoutMs takes its place.
   */
  timeoutMs: number;
  loadingTimeoutMs: number;
  stateInspectors: GameplayTestStateInspectors;
  freezeWhenFinished: true;
  speedFactor?: number;
  maxScreenshots?: number;
}

export interface GameplayTestOutcome {
  result: GameplayTestResult;
  /** The game is gone or doesn't answer, so it can't run another test. */
  isGameLost: boolean;
}

/**
 * Also used for the tests that follow a paused one in the batch, with the same stall.
 */
export function makePausedResult(testName: string, hiddenStallMs: number): GameplayTestResult {
  const { productName } = ProductConfig;
  const message = `The test did not finish: it was paused because ${productName} was left in the background, where the browser stops running games. This is not a test failure and says nothing about the game - run the test again with the ${productName} window visible.`;
  return makeGameplayTestResult(testName, 'paused', message, hiddenStallMs);
}

const describeSilence = (limitMs: number, isLoading: boolean) =>
  `No result nor progress received from the game after ${limitMs}ms${
    isLoading
      ? ' while it was loading (booting, loading the assets of a scene, creating a scene or drawing its first frames)'
      : ''
  } - the game may have crashed or been closed.`;

/**
 * Shared by all batches, so a late answer to an earlier test can be told apart by its id.
 */
let runsCount = 0;

/** Sends a test to the game in the frame, and waits for its result. Never rejects. */
export const runOneGameplayTest = (
  server: PreviewDebuggerServer,
  request: GameplayTestRequest,
  stop: AbortSignal,
  onProgress: (frame: number) => void,
): Promise<GameplayTestOutcome> =>
  new Promise((resolve) => {
    const { testName } = request;
    const messageId = `gameplay-test-${++runsCount}`;
    const stalls = createHiddenStallTracker(isDocumentHidden());
    // Holds until a progress message tells otherwise, so the start is measured against
    // loadingTimeoutMs.
    let isLoading = true;
    let noNewsTimer: ReturnType<typeof setTimeout> | undefined;
    let stopTimer: ReturnType<typeof setTimeout> | undefined;

    // The default for isGameLost suits a game that is closed or silent; a result and a pause pass
    // false.
    function finish(result: GameplayTestResult, isGameLost = true): void {
      clearTimeout(noNewsTimer);
      clearTimeout(stopTimer);
      stop.removeEventListener('abort', onStop);
      stopFollowingVisibility();
      unregister();
      // The game and the editor measure the stall separately, and the larger one counts. getTotal
      // includes a stall that is still going on.
      const hiddenStallMs = Math.max(result.hiddenStallMs, stalls.getTotal());
      resolve({ result: { ...result, hiddenStallMs }, isGameLost });
    }

    function armNoNewsTimer(): void {
      clearTimeout(noNewsTimer);
      const wasHidden = isDocumentHidden();
      // A test limit of 30000 ms thus allows 40000 ms of silence after loading.
      const limit = (isLoading ? request.loadingTimeoutMs : request.timeoutMs) + budgetMarginMs;
      const delay = wasHidden ? hiddenLimitMs : limit;
      const dueAt = Date.now() + delay;
      noNewsTimer = setTimeout(() => {
        // The silence proves nothing when the timer came too late or the visibility has changed
        // since, so the game gets a full new delay.
        if (Date.now() - dueAt > lateTimerMs || isDocumentHidden() !== wasHidden) return armNoNewsTimer();
        server.sendMessage(gameplayTestFrameDebuggerId, { command: 'gameplayTest.stop' });
        if (!wasHidden)
          return finish(makeGameplayTestResult(testName, 'error', describeSilence(limit, isLoading)));
        // Silence is expected from a hidden game, so it ends as a pause rather than an error, and
        // the game doesn't count as lost.
        const pausedMs = stalls.getTotal();
        setGameplayTestFrameHiddenPause({ pausedMs, isRunInterrupted: true });
        finish(makePausedResult(testName, pausedMs), false);
      }, delay);
    }

    function onStop(): void {
      const message = 'The test was stopped, but the game no longer answered: it may be stuck in a loop.';
      // A result that arrives within this time still counts, as finish clears the timer.
      stopTimer = setTimeout(
        () => finish(makeGameplayTestResult(testName, 'stopped', message)),
        stopAnswerMs,
      );
    }

    const unregister = server.registerCallbacks({
      onConnectionClosed({ id }) {
        if (id === gameplayTestFrameDebuggerId)
          finish(
            makeGameplayTestResult(
              testName,
              'error',
              'The game preview was closed while the test was running.',
            ),
          );
      },
      onHandleParsedMessage({ id, parsedMessage }) {
        if (id !== gameplayTestFrameDebuggerId || parsedMessage.messageId !== messageId) return;
        const { command, payload } = parsedMessage;
        if (command === 'gameplayTest.result') finish(readGameplayTestResult(testName, payload), false);
        if (command !== 'gameplayTest.progress') return;
        const progress = payload as { isLoading?: boolean; frame?: number } | undefined;
        stalls.onProgress();
        // Must be set before armNoNewsTimer, which picks its limit by it.
        isLoading = !!progress?.isLoading;
        armNoNewsTimer();
        if (progress) onProgress(toFiniteNumber(progress.frame));
      },
    });
    const stopFollowingVisibility = onDocumentVisibilityChange((isHidden) => {
      // onVisible returns 0 for a stall of up to 1500 ms, which then causes no notice.
      if (isHidden) stalls.onHidden();
      else if (stalls.onVisible() > 0)
        setGameplayTestFrameHiddenPause({ pausedMs: stalls.getTotal(), isRunInterrupted: false });
      armNoNewsTimer();
    });
    stop.addEventListener('abort', onStop);
    armNoNewsTimer();
    // Sent last: an answer may arrive during this call, and finish needs unregister and
    // stopFollowingVisibility to be assigned by then.
    server.sendMessage(gameplayTestFrameDebuggerId, {
      command: 'gameplayTest.run',
      messageId,
      payload: request,
    });
  });
