import type { Test } from '@core/library';

const finalStatuses = ['passed', 'failed', 'error', 'stopped', 'timeout', 'paused', 'unavailable'] as const;

export type GameplayTestFinalStatus = (typeof finalStatuses)[number];
export type GameplayTestRunStatus = GameplayTestFinalStatus | 'never-run' | 'launching' | 'running';

export const toFinalStatus = (value: unknown): GameplayTestFinalStatus | undefined =>
  finalStatuses.find((status) => status === value);

export const getGameplayTestStatus = (test: Test): GameplayTestRunStatus =>
  toFinalStatus(test.getLastRunStatus()) ?? 'never-run';

export const isGameplayTestRunStatusInProgress = (status: GameplayTestRunStatus): boolean =>
  status === 'launching' || status === 'running';

export function formatGameplayTestDuration(ms?: number | null): string {
  if (!ms) return '-';
  if (ms < 1000) return `${Math.round(ms)}ms`;
  return `${(ms / 1000).toFixed(ms < 10_000 ? 2 : 1)}s`;
}
