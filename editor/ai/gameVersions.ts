/**
 * The creator panel writes each of its changes as a project of its own, with another id. For the chats, these are versions
 * of one game: what the user began in one of them goes on in the next.
 */
import type { Project } from '@core/library';
import type { AiRequest } from '@editor/services/generation';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { aiPreferences } from './preferences';

const { firstVersionsOfGames } = aiPreferences;
const mostVersionsOfGame = 200;
const mostVersions = 2000;

/** The id under which is kept what holds for all versions of a game. */
export const getFirstVersion = ({ get }: Preferences, gameId: string): string =>
  get(firstVersionsOfGames)[gameId] ?? gameId;

export function rememberGameVersion(preferences: Preferences, formerId: string, gameId: string): void {
  if (formerId === gameId) return;
  const firstVersion = getFirstVersion(preferences, formerId);
  const versions = Object.entries(preferences.get(firstVersionsOfGames));
  const ofGame = versions.filter(([, first]) => first === firstVersion);
  const forgotten = new Set(ofGame.slice(0, 1 - mostVersionsOfGame));
  const kept = versions.filter((version) => !forgotten.has(version));
  preferences.set(
    firstVersionsOfGames,
    Object.fromEntries([...kept.slice(1 - mostVersions), [gameId, firstVersion]]),
  );
}

export const isSameGame = (preferences: Preferences, gameId: string, otherId: string): boolean =>
  getFirstVersion(preferences, gameId) === getFirstVersion(preferences, otherId);

/** A chat keeps to the game that it is about. One without a game may make one. */
export const isOfAnotherProject = (
  { preferences }: { preferences: Preferences },
  { gameId }: Pick<AiRequest, 'gameId'>,
  project: Project | null,
): boolean => !!gameId && !(project && isSameGame(preferences, gameId, project.getProjectUuid()));
