/*
 * Loads the builds of one game for the signed-in user and keeps the list up to date. The state
 * remembers for which user and game it was loaded, and both late answers and old lists are told
 * apart by that key. Where pending builds are followed, each successful load hands the list to a
 * watcher, whose updates and deletions go through the same callbacks that callers get.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { type Build, buildApi } from '@editor/services/build';
import type { Game } from '@editor/services/game';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useEffect, useState } from 'react';
import { BuildsWatcher } from './BuildsWatcher';

interface GameBuilds {
  /** As the service lists them. Null until they have loaded. */
  gameBuilds: readonly Build[] | null;
  /** Why they couldn't be loaded. */
  buildsError: unknown;
  /**
   * Does nothing without a session or a game. A failed request ends up in `buildsError` and
   * doesn't reject the promise.
   */
  refreshGameBuilds(): Promise<void>;
  /**
   * Replaces the build with the same id in its place. One that isn't in the list is not added.
   */
  onBuildUpdated(build: Build): void;
  onBuildDeleted(build: Build): void;
}

/** The signed-in user's builds of a game. A screen that shows their progress follows those that are pending. */
export function useGameBuilds(game: Game | null, { followsPending = false } = {}): GameBuilds {
  const session = useAuthenticatedUser((state) => state.session);
  /** Whose builds are shown, of which game: an answer for another one is dropped. */
  const key = session && game && `${session.userId} ${game.id}`;
  const latestKey = useLatestRef(key);
  const [state, setState] = useState<{ key: string; builds: readonly Build[] | null; error?: unknown }>();
  // The initializer runs once, so one watcher serves the component for as long as it is mounted.
  const [watcher] = useState(() => new BuildsWatcher());
  const isMounted = useIsMounted();

  // Before the first load there is no list to change, and the state stays as it is.
  const change = (update: (builds: readonly Build[]) => readonly Build[]) =>
    setState((state) => state && { ...state, builds: state.builds && update(state.builds) });
  const onBuildUpdated = useStableCallback((build: Build) =>
    change((builds) => builds.map((other) => (other.id === build.id ? build : other))),
  );
  const onBuildDeleted = useStableCallback(({ id }: Build) =>
    change((builds) => builds.filter((other) => other.id !== id)),
  );

  const refreshGameBuilds = useStableCallback(async () => {
    if (!session || !game || !key) return;
    try {
      const builds = await buildApi('GET /build', { query: { gameId: game.id }, session });
      // The user or the game has changed during the request.
      if (latestKey.current !== key) return;
      setState({ key, builds });
      // A refresh can end after the screen was left. A watcher started then would go on, as the
      // cleanup that stops it has already run.
      if (followsPending && isMounted.current)
        watcher.start({
          builds,
          session,
          onBuildUpdated,
          onBuildDeleted,
        });
    } catch (error) {
      console.error('Error while loading builds:', error);
      if (latestKey.current !== key) return;
      // A failed reload of the same game keeps the list and adds the error. For another game the
      // old list is dropped.
      setState((state) => ({ key, builds: state?.key === key ? state.builds : null, error }));
    }
  });
  useEffect(() => {
    if (key) void refreshGameBuilds();
    return () => watcher.stop();
  }, [key, refreshGameBuilds, watcher]);

  // Right after a change of game the state is still that of the former one, and is hidden until
  // the new answer comes.
  const current = state?.key === key ? state : undefined;
  return {
    gameBuilds: current?.builds ?? null,
    buildsError: current?.error,
    refreshGameBuilds,
    onBuildUpdated,
    onBuildDeleted,
  };
}
