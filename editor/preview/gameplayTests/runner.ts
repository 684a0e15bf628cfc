/** Runs gameplay tests in the floating frame, one batch at a time. */
import type { Project } from '@core/library';
import type { GameplayTestReference } from '@editor/project/items/gameplayTests';
import { Store, useStoreValue } from '@foundation/Store';
import { gameplayTestFrameDebuggerId, type PreviewDebuggerServer } from '../PreviewDebuggerServer';
import type { PreviewLauncher } from '../PreviewLauncher';
import { runBatch } from './internal/runBatch';
import type { GameplayTestResult } from './results';

export interface GameplayTestToRun extends GameplayTestReference {
  /** Runs instead of the stored script. The test then needn't exist. */
  source?: string | null;
}

export interface GameplayTestsRunOptions {
  /** For each test, in real time. By default its own limit, or else 30 s, with a speed factor 5 minutes. */
  timeoutMs?: number;
  loadingTimeoutMs?: number;
  /** 1 is real time. Without one, the game plays as fast as it can. */
  speedFactor?: number;
  screenshots?: 'on' | 'off';
  closeFrameWhenFinished?: boolean;
  onTestStarted?(test: GameplayTestToRun): void;
  onProgress?(test: GameplayTestToRun, frame: number): void;
}

export interface GameplayTestsRunnerHost {
  getPreviewLauncher(): PreviewLauncher | null;
  onTestsRunFinished(): void;
}

export interface GameplayTestsBatch {
  project: Project;
  tests: readonly GameplayTestToRun[];
  previewLauncher: PreviewLauncher;
  previewDebuggerServer: PreviewDebuggerServer;
  options?: GameplayTestsRunOptions;
  /** Stops this batch, also while it waits in the queue. */
  signal?: AbortSignal;
}

let host: GameplayTestsRunnerHost | null = null;
let queue: Promise<unknown> = Promise.resolve();
/** `stopper` belongs to the running batch. */
export const runnerStore = new Store<{ stopper: AbortController | null }>({ stopper: null });

export function setGameplayTestsRunnerHost(newHost: GameplayTestsRunnerHost | null): void {
  host = newHost;
}

export const isGameplayTestRunning = (): boolean => !!runnerStore.getState().stopper;

export const useIsGameplayTestRunning = (): boolean => useStoreValue(runnerStore, isGameplayTestRunning);

/** Resolves with one result for each test, in their order. Only rejects when the editor can't show previews. */
export async function runGameplayTests(
  batch: Pick<GameplayTestsBatch, 'project' | 'tests' | 'options' | 'signal'>,
): Promise<GameplayTestResult[]> {
  if (!host) throw new Error('Gameplay tests can not be run (no editor registered to run them).');
  const previewLauncher = host.getPreviewLauncher();
  const previewDebuggerServer = previewLauncher?.getPreviewDebuggerServer();
  if (!previewLauncher || !previewDebuggerServer)
    throw new Error('Gameplay tests can not be run (no preview launcher available).');
  try {
    return await runGameplayTestsWithPreviewLauncher({ ...batch, previewLauncher, previewDebuggerServer });
  } finally {
    host?.onTestsRunFinished();
  }
}

function runGameplayTestsWithPreviewLauncher(batch: GameplayTestsBatch): Promise<GameplayTestResult[]> {
  const { signal } = batch;
  const run = () => {
    const stopper = new AbortController();
    runnerStore.update({ stopper });
    if (signal?.aborted) stopper.abort();
    signal?.addEventListener('abort', stopGameplayTests);
    return runBatch(batch, stopper.signal).finally(() => {
      signal?.removeEventListener('abort', stopGameplayTests);
      runnerStore.update({ stopper: null });
    });
  };
  const results = queue.then(run, run);
  queue = results;
  return results;
}

/** Stops the running batch. Those that wait in the queue still run. */
export function stopGameplayTests(): void {
  runnerStore.getState().stopper?.abort();
  const server = host?.getPreviewLauncher()?.getPreviewDebuggerServer();
  if (server?.getExistingDebuggerIds().includes(gameplayTestFrameDebuggerId))
    server.sendMessage(gameplayTestFrameDebuggerId, { command: 'gameplayTest.stop' });
}
