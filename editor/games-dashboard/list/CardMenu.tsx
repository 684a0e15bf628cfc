/*
 * Builds the overflow menu of a card from what is known about the item's files and game. Entries
 * that don't apply are filtered out before the menu is handed over, and deletion is added last,
 * under stricter conditions than the rest. Opening the dashboard and closing the project are
 * delegated to callbacks, deletion to useDeleteGame.
 */
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { msg, t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { IconButton } from '@ui/buttons/IconButton';
import { MoreIcon } from '@ui/icons/icons';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { GameDashboardCardProps } from './GameDashboardCard';
import { useDeleteGame } from './useDeleteGame';
import { useIsCloudOutOfReach } from './useIsCloudOutOfReach';

export function CardMenu(props: GameDashboardCardProps & { name: string }) {
  const { item, isCurrentProjectOpened, isCutOff, disabled, onOpenGameManager } = props;
  const { game, projectFiles = [] } = item;
  const { askToCloseProject } = useProjectFiles();
  const deleteGame = useDeleteGame(props.operations);
  // The game's project may be in the cloud, and would be left behind.
  const isProjectUnknown = useIsCloudOutOfReach() && !!game;
  const [file] = projectFiles;

  const buildMenu = (): MenuItemTemplate[] => {
    const system = optionalRequire('system');
    // Needs exactly one file, since with several it would be unclear which to show.
    const isOnDisk = projectFiles.length === 1 && file?.storageProviderName === localFileStorageProviderName;
    const entries: MenuItemTemplate[] = [
      { label: t('Close project'), visible: isCurrentProjectOpened, click: () => askToCloseProject() },
      {
        label: t('Show in local folder'),
        visible: isOnDisk && !!system,
        // The assertions rely on the visibility above: without a system module or a file, this
        // entry is filtered out and can't be clicked.
        click: () => system!.showItemInFolder(file!.fileMetadata.fileIdentifier),
      },
      {
        label: t('See all projects'),
        visible: !!game && projectFiles.length > 1,
        click: () => onOpenGameManager({ game: game!, widgetToScrollTo: 'projects' }),
      },
    ].filter(({ visible }) => visible);
    // An open project, or a game with several files, gets no deletion entry at all.
    if (isCurrentProjectOpened || projectFiles.length > 1) return entries;
    // The separator appears only below other entries: a lone cloud file yields just the deletion,
    // without a line above it.
    return [
      ...entries,
      ...(entries.length > 0 ? [{ type: 'separator' } as const] : []),
      {
        label: t('Delete'),
        enabled: !isCutOff && !isProjectUnknown,
        click: () => deleteGame(item, props.name),
      },
    ];
  };
  return (
    <ElementWithContextMenu
      element={
        <IconButton size="small" color="default" tooltip={msg('More options')} disabled={disabled}>
          <MoreIcon fontSize="small" />
        </IconButton>
      }
      buildMenuTemplate={buildMenu}
    />
  );
}
