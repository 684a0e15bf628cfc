/*
 * Asks the game for its status every 300 ms until any message comes from the frame, and rejects
 * once more than 60 seconds pass without one.
 */
import { gameplayTestFrameDebuggerId, type PreviewDebuggerServer } from '../../PreviewDebuggerServer';

const pollIntervalMs = 300;
const bootTimeoutMs = 60_000;

/** Resolves with the first message of the game, or as soon as the batch is stopped. */
export const waitForGameplayTestFrameBoot = (
  server: PreviewDebuggerServer,
  stop: AbortSignal,
): Promise<void> =>
  new Promise((resolve, reject) => {
    if (stop.aborted) return resolve();
    const start = Date.now();
    // Removes all that could call it again, so the promise settles once and no poll goes on
    // afterwards.
    const finish = (error?: Error) => {
      clearInterval(polling);
      unregister();
      stop.removeEventListener('abort', onStop);
      if (error) reject(error);
      else resolve();
    };
    // A stop resolves instead of rejecting, so the caller has to check the signal before it uses
    // the game.
    const onStop = () => finish();
    stop.addEventListener('abort', onStop);
    const unregister = server.registerCallbacks({
      onHandleParsedMessage: ({ id }) => id === gameplayTestFrameDebuggerId && finish(),
    });
    const polling = setInterval(() => {
      if (Date.now() - start > bootTimeoutMs)
        finish(new Error('The game preview for the gameplay test did not boot in time.'));
      else server.sendMessage(gameplayTestFrameDebuggerId, { command: 'getStatus' });
    }, pollIntervalMs);
  });
