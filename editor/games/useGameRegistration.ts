import type { Project } from '@core/library';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { type Game, gameApi } from '@editor/services/game';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { hasService } from '@foundation/services/serviceUrls';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { useEffect, useRef, useState } from 'react';
import { useUserGames } from './UserGames';

/** Why there is no game: nobody has registered it, somebody else has, or the service didn't answer as it should. */
export type GameAvailabilityError = 'not-found' | 'not-owned' | 'unexpected';

const availabilityErrors: Record<number, GameAvailabilityError> = { 404: 'not-found', 403: 'not-owned' };

export interface GameRegistrationState {
  /** The registered game of the project. Null until it has loaded, and without one. */
  game: Game | null;
  /** Shows what the service has returned for the game. */
  setGame(game: Game): void;
  refreshGame(): Promise<void>;
  gameAvailabilityError: GameAvailabilityError | null;
  /** It isn't known yet whether there is a game. */
  isLoading: boolean;
  /** Does nothing for a game that is registered, or whose state isn't known. Rejects when the service refuses. */
  registerGameIfNeeded(): Promise<void>;
}

interface Answer {
  /** Whose answer it is, for which game. */
  key: string;
  game: Game | null;
  error: GameAvailabilityError | null;
}

/** The registration of the open project as a game of the signed-in user. */
export function useGameRegistration(project: Project | null): GameRegistrationState {
  const userGames = useUserGames();
  const session = useAuthenticatedUser((user) => user.session);
  const gameId = project?.getProjectUuid();
  const key = session && gameId && hasService('game') ? `${session.userId} ${gameId}` : null;
  const [answer, setAnswer] = useState<Answer | null>(null);
  const latestKey = useRef(key);
  useEffect(() => {
    latestKey.current = key;
  });

  const refreshGame = useStableCallback(async () => {
    if (!session || !gameId || !key) return;
    // Nothing about one user, or one game, is shown for another.
    const show = (change: Partial<Answer>) => {
      if (latestKey.current === key)
        setAnswer((last) => ({
          ...(last?.key === key ? last : { key, game: null, error: null }),
          ...change,
        }));
    };
    show({ error: null });
    try {
      show({ game: await gameApi('GET /game/:id', { path: { id: gameId }, session }) });
    } catch (error) {
      const reason = availabilityErrors[extractWebApiError(error)?.status ?? 0];
      if (!reason) console.error('Unable to load the game:', error);
      show({ error: reason ?? 'unexpected' });
    }
  });
  useEffect(() => {
    if (key) void refreshGame();
  }, [key, refreshGame]);

  const registerGameIfNeeded = useStableCallback(async () => {
    if (!project || !key) return;
    let isOutdated = true;
    try {
      isOutdated = (await userGames.registerProjectIfNeeded(project)) || !current?.game;
    } finally {
      // Also after a failure: the service may have registered the game, though its answer got lost.
      if (isOutdated) await refreshGame();
    }
  });

  const setGame = useStableCallback((game: Game) => {
    userGames.onGameUpdated(game);
    if (key) setAnswer({ key, game, error: null });
  });

  const current = answer?.key === key ? answer : null;
  return {
    game: current?.game ?? null,
    setGame,
    refreshGame,
    gameAvailabilityError: current?.error ?? null,
    isLoading: key !== null && !current?.game && !current?.error,
    registerGameIfNeeded,
  };
}
