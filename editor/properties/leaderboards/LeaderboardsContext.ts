import type { Project } from '@core/library';
import { createContext } from 'react';

export interface Leaderboard {
  id: string;
  name: string;
}

export interface LeaderboardsService {
  /** Null until those of the open game are loaded. */
  leaderboards: readonly Leaderboard[] | null;
  /** Opens the leaderboards manager. Absent while the online services are off. */
  openAdminDialog?(project: Project, leaderboardId?: string): void;
}

export const LeaderboardsContext = createContext<LeaderboardsService>({ leaderboards: null });
