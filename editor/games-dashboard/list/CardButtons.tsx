/*
 * Renders the buttons of a card whose project isn't deleted: one leads to the game's dashboard,
 * the other saves the project if it is open and otherwise opens its first file. Two or more files
 * turn the second button into a split one, whose menu offers particular files. The route to the
 * dashboard runs through useManageGame, which may stop for a login or a registration on the way.
 * With no file to open, the user gets an alert that explains why.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getProjectFileDisplayName } from '@editor/games/projectFiles';
import { useProjectFileState, useProjectFiles } from '@editor/workbench/useProjectFiles';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { RaisedButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { useContext } from 'react';
import { cloudListFailureText } from '../CloudListFailure';
import { CardButtonRow } from './CardButtonRow';
import type { GameDashboardCardProps } from './GameDashboardCard';
import { useIsCloudOutOfReach } from './useIsCloudOutOfReach';

/**
 * Files past this limit are left to the dashboard: of five, the menu lists the first three, then a
 * separator and the link to the full list if the game is registered.
 */
const mostFilesInMenu = 3;

export function CardButtons(props: GameDashboardCardProps) {
  const { item, isCurrentProjectOpened, isCutOff, disabled, onOpenGameManager } = props;
  const { game, projectFiles = [] } = item;
  const { onOpenRecentFile, onSave } = useProjectFiles();
  const { canSave, storageProviders } = useProjectFileState();
  const { showAlert } = useAlertDialogs();
  const isCloudOutOfReach = useIsCloudOutOfReach();
  const manage = useManageGame(props);

  // The open project comes first, so its card saves even when the item has no file yet. The alert
  // is reached only with neither an open project nor a file.
  const open = () => {
    const [file] = projectFiles;
    if (isCurrentProjectOpened) void onSave();
    else if (file) onOpenRecentFile(file);
    else
      void showAlert({ title: msg('No project to open'), message: explainMissingProject(isCloudOutOfReach) });
  };
  // Shared by the plain and the split button, so both act alike. Whether saving is possible
  // matters only for the open project.
  const mainButton = {
    label: isCurrentProjectOpened ? t('Save') : t('Open'),
    disabled: disabled || (isCurrentProjectOpened && !canSave),
    onClick: open,
  };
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
    <CardButtonRow>
      <FlatButton primary label={t('Manage')} disabled={disabled || isCutOff} onClick={() => manage()} />
      {projectFiles.length < 2 ? (
        <RaisedButton primary {...mainButton} />
      ) : (
        <RaisedButtonWithSplitMenu {...mainButton} buildMenuTemplate={buildFilesMenu} />
      )}
    </CardButtonRow>
  );
}

/** Opens the game's dashboard, for which the game must be registered. */
function useManageGame({ item, operations, onOpenGameManager }: GameDashboardCardProps) {
  const { onOpenLoginDialog } = useContext(AuthenticatedUserContext);
  const isSignedIn = useAuthenticatedUser(({ session }) => session !== null);
  const { showConfirmation } = useAlertDialogs();
  return async () => {
    const { game, projectFiles } = item;
    if (game) return onOpenGameManager({ game });
    // The login dialog ends this attempt: after signing in, the user has to press the button
    // again.
    if (!isSignedIn) return onOpenLoginDialog();
    const isConfirmed = await showConfirmation({
      title: msg('Manage game online'),
      message: msg(
        'This game is not registered online. Do you want to register it to access the online features?',
      ),
      confirmButtonLabel: msg('Continue'),
    });
    // Falsy if the user declines, if the item has no file, or if the registration yields no game;
    // the dashboard then stays closed.
    const registered =
      isConfirmed && projectFiles?.[0] && (await operations.registerProject(projectFiles[0]));
    if (registered) onOpenGameManager({ game: registered });
  };
}

/**
 * An unreachable cloud is reported first, since the project may be there and advice to look on a
 * computer would mislead.
 */
function explainMissingProject(isCloudOutOfReach: boolean): MessageDescriptor {
  if (isCloudOutOfReach) return cloudListFailureText;
  return isDesktop
    ? msg(
        'We couldn\'t find your project.{0}If your project is stored on a different computer, launch Varnoth on that computer.{1}Otherwise, use the "Open project" button and find it in your filesystem.',
        { 0: '\n\n', 1: '\n' },
      )
    : msg("Looks like your project isn't there!{0}Your project must be stored on your computer.", {
        0: '\n\n',
      });
}
