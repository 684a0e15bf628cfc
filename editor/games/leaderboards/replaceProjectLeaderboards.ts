import type { Project } from '@core/library';
import { edit, refactorWithSteps } from '@editor/project/edits/edit';
import { objectToMapStringString } from '@editor/project/objectToMapStringString';
import { whileUsingProject } from '@editor/project/projectUses';
import type { Session } from '@editor/services/makeServiceClient';
import { playApi } from '@editor/services/play';
import { getServiceErrorText } from '@foundation/services/WebApiError';
import { registrationErrorTexts } from '../registrationErrors';
import type { UserGames } from '../UserGames';

/** The ids of the leaderboards that the project's events and objects use. */
export function getProjectLeaderboardIds(project: Project): string[] {
  const ids = vn.WholeProjectRefactorer.findAllLeaderboardIds(project);
  const list = ids.toNewVectorString();
  const leaderboardIds = list.toJSArray();
  list.delete();
  ids.delete();
  return leaderboardIds;
}

/** A leaderboard that the game didn't get. */
export interface LeaderboardCopyError {
  leaderboardId: string;
  error: string;
}

/**
 * The id of a copy that the game got, but whose answer was lost. The game is new: all of its leaderboards are copies, and
 * the project uses the others. With several, nobody knows which is which.
 */
async function findLostCopy(project: Project, session: Session): Promise<string | null> {
  const usedIds = getProjectLeaderboardIds(project);
  const leaderboards = await playApi('GET /game/:gameId/leaderboard', {
    path: { gameId: project.getProjectUuid() },
    query: { deleted: false },
    session,
  });
  const unused = leaderboards.filter(({ id }) => !usedIds.includes(id));
  return unused.length === 1 ? unused[0]!.id : null;
}

interface LeaderboardsReplacement {
  userGames: UserGames;
  session: Session;
  project: Project;
  /** The game whose leaderboards the project still uses. */
  sourceGameId: string;
  leaderboardsToReplace: readonly string[];
  /** From 0 to 100. */
  onProgress(progress: number): void;
}

/**
 * Gives the project's game its own copies of another game's leaderboards, and lets the project use them. Those that can't
 * be copied stay as they are, and are returned. Never rejects.
 */
export const replaceProjectLeaderboards = (
  replacement: LeaderboardsReplacement,
): Promise<LeaderboardCopyError[]> => whileUsingProject(replacement.project, replace(replacement));

async function replace({
  userGames,
  session,
  project,
  sourceGameId,
  leaderboardsToReplace,
  onProgress,
}: LeaderboardsReplacement): Promise<LeaderboardCopyError[]> {
  const path = { gameId: project.getProjectUuid() };
  const newIds: Record<string, string> = {};
  const errors: LeaderboardCopyError[] = [];
  let registrationError: unknown = null;
  let stepsCount = 0;
  const advance = () => onProgress((100 * stepsCount++) / (leaderboardsToReplace.length + 2));

  const copy = async (leaderboardId: string) => {
    try {
      const body = { sourceGameId, sourceLeaderboardId: leaderboardId };
      const lostId = leaderboardsToReplace.length === 1 ? await findLostCopy(project, session) : null;
      newIds[leaderboardId] =
        lostId ?? (await playApi('POST /game/:gameId/leaderboard/action/copy', { path, body, session })).id;
    } catch (error) {
      console.error(`Could not duplicate leaderboard ${leaderboardId}:`, error);
      // A game that isn't registered can't have any.
      const reason = getServiceErrorText(registrationError ?? error, registrationErrorTexts);
      errors.push({ leaderboardId, error: reason });
    }
    advance();
  };

  advance();
  try {
    await userGames.registerProjectIfNeeded(project);
  } catch (error) {
    console.error('Could not register game before leaderboard replacement:', error);
    registrationError = error;
  }
  advance();
  await Promise.all(leaderboardsToReplace.map(copy));
  if (Object.keys(newIds).length > 0) {
    const map = objectToMapStringString(newIds);
    const place = { project };
    const replace = () =>
      refactorWithSteps(Object.keys(newIds), () =>
        vn.WholeProjectRefactorer.renameLeaderboards(project, map),
      );
    edit({ kind: 'properties', place }, replace, { refactors: true });
    map.delete();
  }
  onProgress(100);
  return errors;
}
