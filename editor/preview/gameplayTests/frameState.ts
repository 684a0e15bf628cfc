/** What the floating window of gameplay tests shows. The launcher and the runner control it from here. */
import { Store } from '@foundation/Store';
import type { GameplayTestRunStatus } from './statuses';

export interface GameResolution {
  width: number;
  height: number;
}

export interface GameplayTestFrameRunStatus {
  testName: string;
  status: GameplayTestRunStatus;
  frame: number | null;
  durationMs: number | null;
  testIndex: number;
  testsCount: number;
}

export interface GameplayTestHiddenPause {
  pausedMs: number;
  /** The runner ended the test while the editor stayed hidden. */
  isRunInterrupted: boolean;
}

export const gameplayTestFrameStore = new Store<{
  isMounted: boolean;
  game: { previewIndexHtmlLocation: string; gameResolution: GameResolution } | null;
  runStatus: GameplayTestFrameRunStatus | null;
  hiddenPause: GameplayTestHiddenPause | null;
}>({ isMounted: false, game: null, runStatus: null, hiddenPause: null });

const { getState, update } = gameplayTestFrameStore;

export function loadGameplayTestFrame(game: {
  previewIndexHtmlLocation: string;
  gameResolution: GameResolution;
}): void {
  if (!getState().isMounted) throw new Error('No GameplayTestFrame registered.');
  update({ game });
}

export const closeGameplayTestFrame = (): void => update({ game: null, runStatus: null, hiddenPause: null });

export const setGameplayTestFrameRunStatus = (runStatus: GameplayTestFrameRunStatus): void =>
  update({ runStatus });

export const setGameplayTestFrameHiddenPause = (hiddenPause: GameplayTestHiddenPause | null): void =>
  update({ hiddenPause });

/** Games that froze may run on for a while after their frame has closed, and freeze those that share their process. */
const mostFrozenProcesses = 20;
let frozenGamesCount = 0;

export const getGameplayTestProcessNumber = (): number => 1 + (frozenGamesCount % mostFrozenProcesses);

/** The next game gets another process. */
export function abandonGameplayTestGame(): void {
  frozenGamesCount++;
  closeGameplayTestFrame();
}
