/** The lobbies in which players of a multiplayer game meet. */
import type { Project } from '@core/library';
import { whileUsingProject } from '@editor/project/projectUses';
import type { Session } from '@editor/services/makeServiceClient';
import { playApi } from '@editor/services/play';
import type { UserGames } from './UserGames';

export const usesMultiplayer = (project: Project): boolean =>
  vn.UsedExtensionsFinder.scanProject(project)
    .getUsedExtensions()
    .toNewVectorString()
    .toJSArray()
    .includes('Multiplayer');

/** Gives a game the lobbies of the one that it was made from. Never rejects: the user can set them up later. */
export async function copyLobbyConfiguration(
  project: Project,
  { userGames, session, sourceGameId }: { userGames: UserGames; session: Session; sourceGameId: string },
): Promise<void> {
  const path = { id: project.getProjectUuid() };
  try {
    await whileUsingProject(project, userGames.registerProjectIfNeeded(project));
  } catch (error) {
    console.error('Could not register game before lobby configuration:', error);
  }
  try {
    await playApi('POST /game/:id/lobby-configuration/action/copy', {
      path,
      body: { sourceGameId },
      session,
    });
  } catch (error) {
    console.error(
      `An error occurred while copying lobby configuration from game with id ${sourceGameId}. Failing silently:`,
      error,
    );
  }
}
