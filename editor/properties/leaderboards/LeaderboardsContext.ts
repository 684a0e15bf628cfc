import type { Project } from '@core/library';
import type { Leaderboard } from '@editor/services/play';
import { type ComponentType, createContext, useContext, useEffect } from 'react';

export interface LeaderboardAdminDialogProps {
  project: Project;
  /** The one that is shown first. */
  leaderboardId?: string;
  onClose(): void;
}

export interface LeaderboardsService {
  /** Null until those of the open game are loaded. */
  leaderboards: readonly Leaderboard[] | null;
  /** Loads them, unless that was tried already. */
  listIfNeeded(mayRetry?: boolean): void;
  /** The leaderboards manager. Null while there are no online services. */
  AdminDialog: ComponentType<LeaderboardAdminDialogProps> | null;
}

export const LeaderboardsContext = createContext<LeaderboardsService>({
  leaderboards: null,
  listIfNeeded() {},
  AdminDialog: null,
});

/**
 * Loads the leaderboards of the open game with the first component that shows some. Where that has failed, a field that the
 * user opens tries again.
 */
export function useLeaderboards(isOpenedField = false): LeaderboardsService {
  const service = useContext(LeaderboardsContext);
  const { leaderboards, listIfNeeded } = service;
  useEffect(() => {
    if (!leaderboards) listIfNeeded(isOpenedField);
  }, [leaderboards, listIfNeeded, isOpenedField]);
  return service;
}

/** Names the leaderboard of an expression. What isn't the quoted id of a known one is shown as it is. */
export const getLeaderboardDisplayName = (
  leaderboards: readonly Leaderboard[] | null,
  value: string,
): string => leaderboards?.find(({ id }) => value === `"${id}"`)?.name ?? value;
