/*
 * Supplies property fields with the leaderboards of the open project and a dialog to manage them,
 * which is loaded on demand. The project's UUID selects the game for the outer provider, and an
 * inner component translates that provider's model into the context that the fields read. Without
 * the play service, the children get neither.
 */
import { LeaderboardProvider, useGameLeaderboards } from '@editor/games/leaderboards/LeaderboardProvider';
import { LeaderboardsContext } from '@editor/properties/leaderboards/LeaderboardsContext';
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import { type ReactNode, useMemo } from 'react';
import { useMainFrameState } from '../state/MainFrameContext';

const AdminDialog = loadLater(
  async () => (await import('@editor/games/leaderboards/LeaderboardAdminDialog')).LeaderboardAdminDialog,
);

/** For the fields in which users choose one of the open game's leaderboards. */
export function OpenGameLeaderboards({ children }: { children: ReactNode }) {
  const gameId = useMainFrameState(({ currentProject }) => currentProject?.getProjectUuid() ?? '');
  if (!hasService('play')) return children;
  return (
    <LeaderboardProvider gameId={gameId}>
      <FieldsProvider>{children}</FieldsProvider>
    </LeaderboardProvider>
  );
}

/**
 * A component of its own, because its hook has to run below the LeaderboardProvider that the
 * parent renders.
 */
function FieldsProvider({ children }: { children: ReactNode }) {
  const model = useGameLeaderboards();
  const leaderboards = useStoreValue(model, (state) => state.leaderboards);
  // `listIfNeeded` is handed over detached, so it isn't called with the model as its `this`.
  const service = useMemo(
    () => ({ leaderboards, listIfNeeded: model.listIfNeeded, AdminDialog }),
    [leaderboards, model],
  );
  return <LeaderboardsContext value={service}>{children}</LeaderboardsContext>;
}
