import type { Project } from '@core/library';
import type { AuthenticatedUserState } from '@editor/account/AuthenticatedUserContext';
import { usesMultiplayer } from '@editor/games/lobbies';
import type { PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import { playApi } from '@editor/services/play';
import { hasService } from '@foundation/services/serviceUrls';

/** In milliseconds. A preview doesn't wait longer: its player is a guest then. */
const patience = 1000;

/** Makes the user the player of a preview of a game that is played together. */
export async function signInPlayer(
  project: Project,
  { session, profile }: AuthenticatedUserState,
): Promise<PreviewLaunchOptions['authenticatedPlayer']> {
  if (!session || !profile || !hasService('play') || !usesMultiplayer(project)) return null;
  try {
    const playerToken = await playApi('POST /game/:id/player-token', {
      path: { id: project.getProjectUuid() },
      body: {},
      session,
      signal: AbortSignal.timeout(patience),
    });
    return { playerId: profile.id, playerUsername: profile.username ?? '', playerToken };
  } catch (error) {
    console.warn('The preview starts without a signed-in player.', error);
    return null;
  }
}
