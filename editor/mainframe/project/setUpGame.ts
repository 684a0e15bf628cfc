import type { Project } from '@core/library';
import { getProjectLeaderboardIds } from '@editor/games/leaderboards/replaceProjectLeaderboards';
import { copyLobbyConfiguration, usesMultiplayer } from '@editor/games/lobbies';
import { getUserGames } from '@editor/games/UserGames';
import { hasService } from '@foundation/services/serviceUrls';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';

/** Gives a new game what the game that it was made from has online: its lobbies and, if the user agrees, leaderboards. */
export function setUpGame(frame: Frame, project: Project, sourceGameId: string): void {
  if (!hasService('play')) return;
  const { authenticatedUser, preferences } = frame.getServices();
  const { session } = authenticatedUser.store.getState();
  if (session && usesMultiplayer(project)) {
    const userGames = getUserGames(authenticatedUser, preferences);
    void copyLobbyConfiguration(project, { userGames, session, sourceGameId });
  }
  const leaderboardsToReplace = getProjectLeaderboardIds(project);
  if (leaderboardsToReplace.length > 0)
    openDialog(frame, { name: 'replace leaderboards', sourceGameId, leaderboardsToReplace });
}
