/*
 * Asks for a typed confirmation and then deletes in two steps: first the registration of the game,
 * then its project, in the way its storage requires. The order matters, because a failed first
 * step ends the deletion while the project still exists. Either part may be missing, as an item
 * can be a game without files or a file without a game.
 */
import { GameThumbnail } from '@editor/games/GameThumbnail';
import { getGameThumbnailUrl } from '@editor/games/gameInfo';
import { useDeleteBrowserProject } from '@editor/games/useDeleteBrowserProject';
import { removeRecentProjectFile } from '@editor/storage/preferences';
import {
  browserIndexedDBStorageProviderName,
  cloudStorageProviderName,
  localFileStorageProviderName,
} from '@editor/storage/storageProviderNames';
import { msg, t } from '@foundation/i18n';
import { usePreferences } from '@foundation/preferences/usePreference';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import type { GameOperations } from '../useGameOperations';
import type { GameDashboardItem } from './dashboardItems';

/** Deletes a game with its only project, after the user has typed that they want it. */
export function useDeleteGame({ unregisterGame, deleteCloudProject }: GameOperations) {
  const preferences = usePreferences();
  const { showDeleteConfirmation } = useAlertDialogs();
  const deleteBrowserProject = useDeleteBrowserProject();

  return async ({ game, projectFiles = [] }: GameDashboardItem, name: string): Promise<void> => {
    // Further files would be left alone, so callers should offer this for items with at most one
    // file, as the card's menu does.
    const [file] = projectFiles;
    const playersCount = game?.cachedLastWeekSessionsCount ?? 0;
    // The same translated word serves as the text to match and appears in the hint, so users are
    // asked for exactly what is compared.
    const confirmText = t('delete');
    const isConfirmed = await showDeleteConfirmation({
      title: name ? msg('Delete {gameName}', { gameName: name }) : msg('Delete project'),
      header: game && <GameThumbnail gameName={name} thumbnailUrl={getGameThumbnailUrl(game)} />,
      message: msg(
        "You're deleting a game which:{0} - {1} {2} - {3} {4} If you continue, the game and this project will be deleted.{5} This action is irreversible. Do you want to continue?",
        {
          0: '\n\n',
          1: game?.publicWebBuildId
            ? t('Is published on the games website.')
            : t('Is not published on the games website.'),
          2: '\n',
          3:
            playersCount > 0
              ? t('Had {countOfSessionsLastWeek} players in the last week', {
                  countOfSessionsLastWeek: playersCount,
                })
              : t('Had no players in the last week'),
          4: '\n\n',
          5:
            file?.storageProviderName === localFileStorageProviderName
              ? ` ${t('Its file stays on your computer.')}\n\n`
              : '\n\n',
        },
      ),
      confirmText,
      fieldMessage: msg('To confirm, type "{translatedConfirmText}"', { translatedConfirmText: confirmText }),
      confirmButtonLabel: msg('Delete game'),
    });
    if (!isConfirmed) return;
    // The project is kept for another attempt.
    if (game && !(await unregisterGame(game.id, { skipConfirmation: true }))) return;
    // For a game without files, the unregistration was all there was to do.
    if (!file) return;
    // The user has already typed the confirmation, so neither this deletion nor the next asks
    // again.
    if (file.storageProviderName === cloudStorageProviderName)
      return deleteCloudProject(file, { skipConfirmation: true });
    if (file.storageProviderName === browserIndexedDBStorageProviderName)
      return deleteBrowserProject(file, { skipConfirmation: true });
    // For other storage, such as a file on the computer, only the entry among the recent projects
    // goes. That matches the note in the dialog that a local file stays.
    removeRecentProjectFile(preferences, file);
  };
}
