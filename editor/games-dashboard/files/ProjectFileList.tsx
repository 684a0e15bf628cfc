/*
 * Lists the project files of a game and offers to open, delete or forget each one. The files come
 * from `useProjectFilesForGame`, and the row calls back here to open a file or build its menu.
 * Where a file is stored decides what the menu offers: cloud and browser projects can be deleted,
 * others only taken off the list. While a deletion runs, its identifier is kept in state so that
 * the matching row can show progress.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useLastModifiedInfoByProjectId, useProjectFilesForGame } from '@editor/games/projectFiles';
import { useDeleteBrowserProject } from '@editor/games/useDeleteBrowserProject';
import { removeRecentProjectFile } from '@editor/storage/preferences';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import {
  browserIndexedDBStorageProviderName,
  cloudStorageProviderName,
  localFileStorageProviderName,
} from '@editor/storage/storageProviderNames';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { msg, t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { usePreferences } from '@foundation/preferences/usePreference';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import Skeleton from '@mui/material/Skeleton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { useState } from 'react';
import { CloudListFailure } from '../CloudListFailure';
import { EmptyListNotice } from '../EmptyListNotice';
import { ProjectFileRow, ProjectFilesHeader } from './ProjectFileRow';

/**
 * Deleting from the cloud is left to the parent, while browser projects are deleted from here.
 */
export interface ProjectFileListProps {
  gameId: string;
  disabled: boolean;
  /** Asks first, and reports what failed. */
  onDeleteCloudProject(file: FileMetadataAndStorageProviderName): Promise<void>;
}

/** All files that are known to belong to a game. */
export function ProjectFileList({ gameId, disabled, onDeleteCloudProject }: ProjectFileListProps) {
  const hasCloudFailed = useAuthenticatedUser(({ loadErrors }) => !!loadErrors.cloudProjects);
  const isLoggingIn = useAuthenticatedUser(({ loginState }) => loginState === 'loggingIn');
  const files = useProjectFilesForGame(gameId);
  const lastModifiedInfos = useLastModifiedInfoByProjectId();
  const preferences = usePreferences();
  const { onOpenRecentFile } = useProjectFiles();
  const { showConfirmation } = useAlertDialogs();
  const deleteBrowserProject = useDeleteBrowserProject();
  // Holds one identifier at a time, null when nothing is being deleted.
  const [deletedFileIdentifier, setDeletedFileIdentifier] = useState<string | null>(null);

  // Both deleting functions take the same file, so only the choice between them depends on the
  // provider. The row shows its progress from before any question is asked until the promise has
  // settled.
  const deleteFile = async (file: FileMetadataAndStorageProviderName) => {
    const isInCloud = file.storageProviderName === cloudStorageProviderName;
    setDeletedFileIdentifier(file.fileMetadata.fileIdentifier);
    await (isInCloud ? onDeleteCloudProject : deleteBrowserProject)(file);
    // Also reached when the user declined and the file stays, so the row must stop showing
    // progress.
    setDeletedFileIdentifier(null);
  };
  // Changes only the recent files in the preferences; the file on the disk is not touched.
  // `buildMenu` offers this just for files that it does not let the user delete.
  const removeFromList = async (file: FileMetadataAndStorageProviderName) => {
    // A file without a name is called by its identifier. Either may contain characters that
    // Markdown would take for formatting, hence the escaping below.
    const { name, fileIdentifier } = file.fileMetadata;
    const isConfirmed = await showConfirmation({
      title: msg('Remove project from list'),
      message: msg(
        'You are about to remove "{0}" from the list of your projects.{1}It will not delete it from your disk and you can always re-open it later. Do you want to proceed?',
        { 0: escapeMarkdown(name || fileIdentifier), 1: '\n\n' },
      ),
      confirmButtonLabel: msg('Remove'),
    });
    if (isConfirmed) removeRecentProjectFile(preferences, file);
  };
  // Called by the row's menu with its own file, so the entries follow from that file's provider.
  const buildMenu = (file: FileMetadataAndStorageProviderName): MenuItemTemplate[] => {
    // May be absent, and then the entry that shows the folder is left out.
    const system = optionalRequire('system');
    // Without its entry in the list, nobody could reach a project of the browser again.
    const isDeletable = [cloudStorageProviderName, browserIndexedDBStorageProviderName].includes(
      file.storageProviderName,
    );
    return [
      { label: t('Open'), click: () => onOpenRecentFile(file) },
      ...(system && file.storageProviderName === localFileStorageProviderName
        ? [
            {
              label: t('Show in local folder'),
              // For a local file the identifier is its path.
              click: () => system.showItemInFolder(file.fileMetadata.fileIdentifier),
            },
          ]
        : []),
      { type: 'separator' },
      isDeletable
        ? { label: t('Delete'), click: () => void deleteFile(file) }
        : { label: t('Remove from list'), click: () => void removeFromList(file) },
    ];
  };

  // Comes before the count of files, so a failed cloud list is reported even if files from
  // elsewhere are known.
  if (hasCloudFailed) return <CloudListFailure />;
  // Cloud projects may still arrive during login, so placeholders stand in for the notice that
  // there are none. Files that are already known are shown without waiting.
  if (files.length === 0 && isLoggingIn)
    return [1, 2, 3].map((row) => <Skeleton key={row} variant="rectangular" height={32} />);
  // Login is not under way here, so an empty list can be called empty.
  if (files.length === 0)
    return (
      <EmptyListNotice>
        {t(
          'No projects found for this game. Open manually a local project to have it added to the game dashboard.',
        )}
      </EmptyListNotice>
    );
  return (
    <div>
      <ProjectFilesHeader />
      {files.map((file) => (
        <ProjectFileRow
          key={file.fileMetadata.fileIdentifier}
          file={file}
          lastModifiedInfo={lastModifiedInfos[file.fileMetadata.fileIdentifier]}
          disabled={disabled}
          isLoading={file.fileMetadata.fileIdentifier === deletedFileIdentifier}
          onOpenProject={onOpenRecentFile}
          buildMenuTemplate={() => buildMenu(file)}
        />
      ))}
    </div>
  );
}
