import { msg } from '@foundation/i18n';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { usePreferences } from '@foundation/preferences/usePreference';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { exportPreferences } from '../preferences';

const { publishedGames } = exportPreferences;

interface PublishedGame {
  id: string;
  name: string;
  /** Where everybody plays it. */
  url: string;
  /** Whether it has that page already. */
  isLive: boolean;
}

function remember({ get, set }: Preferences, projectKey: string, gameIds: readonly string[]): void {
  const all = get(publishedGames);
  set(publishedGames, { ...all, [projectKey]: [...new Set([...(all[projectKey] ?? []), ...gameIds])] });
}

/** A project that was saved somewhere else goes on with its games. */
export function copyPublications(preferences: Preferences, originalKey: string, copyKey: string): void {
  const gameIds = preferences.get(publishedGames)[originalKey];
  if (gameIds && originalKey !== copyKey) remember(preferences, copyKey, gameIds);
}

/**
 * Returns a function that says whether the project may be published as a game. A project names its game itself, and the
 * ids of games are public: one from elsewhere can have that of a game of the user. So the user is asked before a game is
 * replaced, unless this project has published it from this computer before.
 */
export function usePublicationQuestion(projectKey: string): (game: PublishedGame) => Promise<boolean> {
  const preferences = usePreferences();
  const { showConfirmation } = useAlertDialogs();
  return async ({ id, name, url, isLive }) => {
    if (preferences.get(publishedGames)[projectKey]?.includes(id)) return true;
    const isAllowed =
      !isLive ||
      (await showConfirmation({
        level: 'warning',
        title: msg('Replace your published game?'),
        message: msg(
          '"{name}" is already published at {url}. This project has not been published from this computer before: if somebody else made it, players will get their game in place of yours.',
          { name: escapeMarkdown(name), url: escapeMarkdown(url) },
        ),
        confirmButtonLabel: msg('Replace the game'),
        makeDismissButtonPrimary: true,
      }));
    if (isAllowed) remember(preferences, projectKey, [id]);
    return isAllowed;
  };
}
