/*
 * Supplies the controls of a project card: the "more" menu, the buttons of an active project and
 * those of a deleted one. All of them work from the card's item, where a game, its files or both
 * may be absent, and pass the work on to the project hooks, the game operations or the callbacks
 * in the props. The first file stands for the whole project wherever one has to be picked, as when
 * opening or registering. Managing a game needs a registered one, so that path may go through
 * login or registration first.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getProjectFileDisplayName } from '@editor/games/projectFiles';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { useProjectFileState, useProjectFiles } from '@editor/workbench/useProjectFiles';
import { msg, t } from '@foundation/i18n';
import { isDesktop, optionalRequire } from '@foundation/optionalRequire';
import { hasService } from '@foundation/services/serviceUrls';
import { styled } from '@mui/material/styles';
import { RaisedButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { MoreIcon } from '@ui/icons/icons';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { useContext, useState } from 'react';
import { isDeletedCloudProjectRestorable } from './dashboardItems';
import type { GameDashboardCardProps } from './GameDashboardCard';
import { useDeleteGame } from './useDeleteGame';

export function CardMenu(props: GameDashboardCardProps & { name: string }) {
  const { item, isCurrentProjectOpened, isCutOff, disabled, onOpenGameManager } = props;
  const { game, projectFiles = [] } = item;
  const { askToCloseProject } = useProjectFiles();
  const deleteGame = useDeleteGame(props.operations);
  // Until the projects of the cloud have loaded, that of the game would be left behind.
  const isProjectUnknown = useAuthenticatedUser(
    ({ session, cloudProjects }) => !!game && !!session && !cloudProjects && hasService('project'),
  );
  // Undefined for a game without files. When the menu offers deletion this is the only file,
  // because items with several return before that entry is added.
  const [file] = projectFiles;

  const buildMenu = (): MenuItemTemplate[] => {
    const system = optionalRequire('system');
    // Asks for exactly one file, since a single entry could show the folder of just one. A game
    // with two files gets "See all projects" instead.
    const isOnDisk = projectFiles.length === 1 && file?.storageProviderName === localFileStorageProviderName;
    const entries: MenuItemTemplate[] = [
      { label: t('Close project'), visible: isCurrentProjectOpened, click: () => askToCloseProject() },
      {
        label: t('Show in local folder'),
        visible: isOnDisk && !!system,
        // Both assertions hold because the filter below drops this entry unless the system module
        // was found and the one file is local.
        click: () => system!.showItemInFolder(file!.fileMetadata.fileIdentifier),
      },
      {
        label: t('See all projects'),
        visible: !!game && projectFiles.length > 1,
        click: () => onOpenGameManager({ game: game!, widgetToScrollTo: 'projects' }),
      },
    ].filter(({ visible }) => visible);
    // Deletion handles a single file: with two, the game would be unregistered and the second file
    // left behind. An open project has to be closed before it can be deleted.
    if (isCurrentProjectOpened || projectFiles.length > 1) return entries;
    return [
      ...entries,
      ...(entries.length > 0 ? [{ type: 'separator' } as const] : []),
      {
        label: t('Delete'),
        enabled: !isCutOff && !isProjectUnknown,
        // The displayed name is passed along because the confirmation dialog shows it; what gets
        // deleted is decided by the item alone.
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

const Buttons = styled('div')({
  display: 'flex',
  flexShrink: 0,
  flexWrap: 'wrap',
  justifyContent: 'flex-end',
  gap: 8,
});

export function DeletedProjectButtons({ item, operations, disabled }: GameDashboardCardProps) {
  // Render this only for items with a deleted cloud project. Without one, the check for the
  // restoration window below would throw when it reads the deletion date.
  const project = item.deletedCloudProject!;
  // Undefined until the account's limits are known. The check below treats that as no limit, so
  // the restore button isn't held back meanwhile.
  const windowInSeconds = useAuthenticatedUser(
    ({ limits }) => limits?.capabilities.cloudProjects.projectRestorationTimeWindowInSeconds,
  );
  const [isRestoring, setIsRestoring] = useState(false);
  // The flag disables the button while the request runs, so that a second click can't start
  // another restoration of the same project.
  const restore = async () => {
    setIsRestoring(true);
    await operations.restoreCloudProject(project);
    setIsRestoring(false);
  };
  return (
    <Buttons>
      <FlatButton primary disabled label={t('Manage')} />
      <RaisedButton
        primary
        label={t('Restore project')}
        disabled={disabled || isRestoring || !isDeletedCloudProjectRestorable(project, windowInSeconds)}
        onClick={() => void restore()}
      />
    </Buttons>
  );
}

/**
 * A game with five files lists its first three in the split menu; the other two are reached
 * through the entry for the game dashboard.
 */
const mostFilesInMenu = 3;

export function CardButtons(props: GameDashboardCardProps) {
  const { item, isCurrentProjectOpened, isCutOff, disabled, onOpenGameManager } = props;
  const { game, projectFiles = [] } = item;
  const { onOpenRecentFile, onSave } = useProjectFiles();
  const { canSave, storageProviders } = useProjectFileState();
  const { showAlert } = useAlertDialogs();
  const manage = useManageGame(props);

  // What this does follows the state of the card: it saves when the card's project is the open
  // one, else it opens the first file, even if there are several. An item without files, such as a
  // game registered from another computer, only gets an explanation.
  const open = () => {
    const [file] = projectFiles;
    if (isCurrentProjectOpened) void onSave();
    else if (file) onOpenRecentFile(file);
    else
      void showAlert({
        title: msg('No project to open'),
        message: isDesktop
          ? msg(
              'We couldn\'t find your project.{0}If your project is stored on a different computer, launch Varnoth on that computer.{1}Otherwise, use the "Open project" button and find it in your filesystem.',
              { 0: '\n\n', 1: '\n' },
            )
          : msg("Looks like your project isn't there!{0}Your project must be stored on your computer.", {
              0: '\n\n',
            }),
      });
  };
  // Shared by the plain and the split button, so that both behave alike. Being unable to save
  // disables the button only on the card of the open project, because opening another one doesn't
  // depend on it.
  const mainButton = {
    label: isCurrentProjectOpened ? t('Save') : t('Open'),
    disabled: disabled || (isCurrentProjectOpened && !canSave),
    onClick: open,
  };
  // Used from two files on. Its first entry opens the same file as the main button does while the
  // card's project is closed.
  const buildFilesMenu = (): MenuItemTemplate[] => [
    ...projectFiles.slice(0, mostFilesInMenu).map((file) => ({
      label: getProjectFileDisplayName(file, storageProviders),
      click: () => onOpenRecentFile(file),
    })),
    ...(game
      ? [
          { type: 'separator' } as const,
          {
            label: t('See all in the game dashboard'),
            click: () => onOpenGameManager({ game, widgetToScrollTo: 'projects' }),
          },
        ]
      : []),
  ];
  return (
    <Buttons>
      <FlatButton primary label={t('Manage')} disabled={disabled || isCutOff} onClick={() => void manage()} />
      {projectFiles.length < 2 ? (
        <RaisedButton primary {...mainButton} />
      ) : (
        <RaisedButtonWithSplitMenu {...mainButton} buildMenuTemplate={buildFilesMenu} />
      )}
    </Buttons>
  );
}

/** Opens the game's dashboard, for which the game must be registered. */
function useManageGame({ item, operations, onOpenGameManager }: GameDashboardCardProps) {
  // A signed-out user who manages an unregistered game is sent to the login dialog and the attempt
  // ends there; after signing in they have to click again.
  const { onOpenLoginDialog } = useContext(AuthenticatedUserContext);
  const isSignedIn = useAuthenticatedUser(({ session }) => session !== null);
  const { showConfirmation } = useAlertDialogs();
  return async () => {
    const { game, projectFiles } = item;
    // Comes before the check of the session, so a game that is already registered opens without
    // asking for anything.
    if (game) return onOpenGameManager({ game });
    if (!isSignedIn) return onOpenLoginDialog();
    const isConfirmed = await showConfirmation({
      title: msg('Manage game online'),
      message: msg(
        'This game is not registered online. Do you want to register it to access the online features?',
      ),
      confirmButtonLabel: msg('Continue'),
    });
    // Falsy when the user declines, when the item has no file to register, or when the
    // registration yields no game. In each case the dashboard stays closed.
    const registered =
      isConfirmed && projectFiles?.[0] && (await operations.registerProject(projectFiles[0]));
    // The item captured by this closure still has no game at this point, so the one that the
    // registration returned is passed on.
    if (registered) onOpenGameManager({ game: registered });
  };
}
