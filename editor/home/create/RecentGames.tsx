/*
 * Lists project files with their name, place and date, each with a button to open it and, outside
 * the cloud, one to delete it. The small functions above the component derive the texts of a row
 * from its metadata and storage provider. The provider also decides what deleting means: a project
 * in the browser's storage goes to the hook for deleting it, while any other file is merely taken
 * off the list of recent files after a confirmation. The component keeps no state of its own and
 * relies on its parent for the list.
 */
import { useDeleteBrowserProject } from '@editor/games/useDeleteBrowserProject';
import { removeRecentProjectFile } from '@editor/storage/preferences';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import {
  browserIndexedDBStorageProviderName,
  cloudStorageProviderName,
} from '@editor/storage/storageProviderNames';
import { i18n, msg, t } from '@foundation/i18n';
import { usePreferences } from '@foundation/preferences/usePreference';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { FlatButton } from '@ui/buttons/FlatButton';
import { TextButton } from '@ui/buttons/TextButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';

/**
 * An empty name falls back to the file identifier, so a row always has something to show if either
 * is filled.
 */
const getGameName = ({ fileMetadata }: FileMetadataAndStorageProviderName): string =>
  fileMetadata.name || fileMetadata.fileIdentifier;

/** Versions of a game have the same name, and can be of the same minute. */
function getDate(
  game: FileMetadataAndStorageProviderName,
  games: readonly FileMetadataAndStorageProviderName[],
): string | undefined {
  const { lastModifiedDate } = game.fileMetadata;
  if (!lastModifiedDate) return undefined;
  // Compares by object identity to skip the game itself, then by shown name. Two entries named
  // "Comet" saved at 10:05:12 and 10:05:40 would look alike with the short time, so both get the
  // medium style, which includes seconds.
  const hasVersions = games.some((other) => other !== game && getGameName(other) === getGameName(game));
  const style = { dateStyle: 'short', timeStyle: hasVersions ? 'medium' : 'short' } as const;
  return i18n.date(new Date(lastModifiedDate), style);
}

const isInCloud = ({ storageProviderName }: FileMetadataAndStorageProviderName): boolean =>
  storageProviderName === cloudStorageProviderName;

function getPlace(game: FileMetadataAndStorageProviderName): string {
  // Any provider that is neither the cloud nor the browser's storage is described as this
  // computer.
  if (isInCloud(game)) return t('In the cloud');
  return isInBrowser(game) ? t('Saved in this browser') : t('On this computer');
}

const isInBrowser = ({ storageProviderName }: FileMetadataAndStorageProviderName): boolean =>
  storageProviderName === browserIndexedDBStorageProviderName;

interface RecentGamesProps {
  games: FileMetadataAndStorageProviderName[];
  onOpenProject: (file: FileMetadataAndStorageProviderName) => void;
}

export function RecentGames({ games, onOpenProject }: RecentGamesProps) {
  const preferences = usePreferences();
  const { showConfirmation } = useAlertDialogs();
  // Used for files in the browser's storage only. There the stored project itself is at stake,
  // whereas `removeFromList` leaves the file where it is.
  const deleteBrowserProject = useDeleteBrowserProject();
  const { home } = useContext(UiThemeContext);

  const removeFromList = async (game: FileMetadataAndStorageProviderName) => {
    // The name is typed by users and the message is read as Markdown, so it is escaped; a name
    // such as "*Comet*" would otherwise lose its asterisks.
    const isConfirmed = await showConfirmation({
      title: msg('Remove game from list'),
      message: msg('"{name}" will be removed from this list. The file stays on your computer.', {
        name: escapeMarkdown(getGameName(game)),
      }),
      confirmButtonLabel: msg('Remove'),
    });
    // Without confirmation nothing changes. The preferences are what gets updated, so the row goes
    // away once the parent passes a new list.
    if (isConfirmed) removeRecentProjectFile(preferences, game);
  };

  return (
    <Surface background="medium" style={{ borderRadius: 8, overflow: 'hidden' }}>
      {games.map((game, index) => {
        // Serves as the React key, so it has to be unique within `games`, and as the tooltip that
        // tells apart files of the same name.
        const { fileIdentifier } = game.fileMetadata;
        return (
          <div
            key={fileIdentifier}
            style={{
              display: 'flex',
              alignItems: 'center',
              gap: 8,
              padding: '8px 16px',
              borderTop: index > 0 ? `1px solid ${home.separator.color}` : undefined,
            }}
          >
            <div style={{ flex: 1, minWidth: 0 }} title={fileIdentifier}>
              <Text
                noMargin
                allowBrowserAutoTranslate={false}
                style={{ ...textEllipsisStyle, fontWeight: 600 }}
              >
                {getGameName(game)}
              </Text>
              <Text noMargin size="body-small" color="secondary">
                {[getPlace(game), getDate(game, games)].filter(Boolean).join(' · ')}
              </Text>
            </div>
            {!isInCloud(game) && (
              <TextButton
                label={t('Delete')}
                style={{ color: 'var(--theme-text-secondary-color)' }}
                onClick={() => (isInBrowser(game) ? deleteBrowserProject : removeFromList)(game)}
              />
            )}
            <FlatButton primary label={t('Open')} onClick={() => onOpenProject(game)} />
          </div>
        );
      })}
    </Surface>
  );
}
