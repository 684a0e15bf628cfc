import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Session } from '@editor/services/makeServiceClient';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { Leaderboards } from './Leaderboards';

const nobodysLeaderboards = new Leaderboards('', null);
const leaderboardsByGame = new WeakMap<Session, Map<string, Leaderboards>>();

/** The same for all screens about the game, so that each shows what another has changed. */
function getLeaderboards(gameId: string, session: Session | null): Leaderboards {
  if (!session || !gameId) return nobodysLeaderboards;
  const ofUser = leaderboardsByGame.get(session) ?? new Map<string, Leaderboards>();
  leaderboardsByGame.set(session, ofUser);
  const leaderboards = ofUser.get(gameId) ?? new Leaderboards(gameId, session);
  ofUser.set(gameId, leaderboards);
  return leaderboards;
}

const LeaderboardContext = createContext(nobodysLeaderboards);

/** The leaderboards of the game that is open, or that the screen is about. */
export const useGameLeaderboards = (): Leaderboards => useContext(LeaderboardContext);

/** The game's id is the UUID of its project. */
export function LeaderboardProvider({ gameId, children }: { gameId: string; children: ReactNode }) {
  const session = useAuthenticatedUser((state) => state.session);
  const leaderboards = useMemo(() => getLeaderboards(gameId, session), [gameId, session]);
  return <LeaderboardContext value={leaderboards}>{children}</LeaderboardContext>;
}
