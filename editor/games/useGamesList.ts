import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Game } from '@editor/services/game';
import { useStoreValue } from '@foundation/Store';
import { useEffect } from 'react';
import { type UserGames, useUserGames } from './UserGames';

interface GamesList {
  /** Null until they are loaded. Empty when nobody is signed in. */
  games: Game[] | null;
  /** Why they couldn't be loaded. */
  gamesFetchingError: unknown;
  userGames: UserGames;
}

/** The user's games, loaded again each time that a screen begins to show them. */
export function useGamesList(isShown = true): GamesList {
  const userGames = useUserGames();
  const loginState = useAuthenticatedUser((user) => user.loginState);
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  const games = useStoreValue(userGames.store, (state) => state.games);
  const gamesFetchingError = useStoreValue(userGames.store, ({ loadErrors }) => loadErrors.games);
  useEffect(() => {
    if (isShown && loginState === 'done') void userGames.fetchGames();
  }, [isShown, loginState, userId, userGames]);
  return { games, gamesFetchingError, userGames };
}
