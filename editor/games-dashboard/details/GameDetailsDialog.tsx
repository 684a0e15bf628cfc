/*
 * Lets an owner edit a registered game in a dialog and sends everything at once on saving. The
 * form lives in `details`: both groups of fields show it and report partial changes through
 * `change`. `save` checks it, passes it to `saveGameDetails`, copies the result to the open
 * project if that is the same game, and closes the dialog. After a `GameDetailsError` the dialog
 * stays open with what was typed. While a request runs or the parent disables it, the fields and
 * buttons are locked and the dialog can't be dismissed.
 */
import type { Project } from '@core/library';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { EditableGameThumbnail } from '@editor/games/GameThumbnail';
import { getGameThumbnailUrl } from '@editor/games/gameInfo';
import { useUserGames } from '@editor/games/UserGames';
import { PublicGameProperties } from '@editor/project-settings/PublicGameProperties';
import type { Build } from '@editor/services/build';
import type { Game, PublicGame } from '@editor/services/game';
import type { UserAccount } from '@editor/services/user';
import { msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { DeleteIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { CircularProgress } from '@ui/status/CircularProgress';
import { useState } from 'react';
import { GamesWebsiteFields } from './GamesWebsiteFields';
import {
  copyDetailsToProject,
  findWebBuild,
  type GameDetails,
  GameDetailsError,
  readGameDetails,
  saveGameDetails,
} from './gameDetails';

interface GameDetailsDialogProps {
  game: Game;
  publicGame: PublicGame;
  profile: UserAccount;
  builds: Build[] | null;
  /** The open one. */
  project: Project | null;
  disabled: boolean;
  /**
   * Not only called on saving: the thumbnail field gets it, too, so the game can change while the
   * dialog stays open.
   */
  onGameUpdated(game: Game): void;
  onUnregisterGame(): Promise<void>;
  onClose(): void;
}

/** What the owner can change about a registered game. */
export function GameDetailsDialog(props: GameDetailsDialogProps) {
  const { game, profile, project, onClose } = props;
  const session = useAuthenticatedUser((user) => user.session);
  const { showAlert } = useAlertDialogs();
  const userGames = useUserGames();
  const webBuild = findWebBuild(props.builds);
  // Read on the first render only, so a new `game` from the parent, for example after a change of
  // the thumbnail, doesn't overwrite what is being typed. It stays as it was loaded, for
  // `copyDetailsToProject` to compare with.
  const [loadedDetails] = useState(() => readGameDetails(game, props.publicGame, profile));
  const [details, setDetails] = useState(loadedDetails);
  // Builds on the latest state, not on that of the render. Author ids and usernames come through
  // separate calls; if both started from the same `details`, the second would undo the first.
  const change = (changes: Partial<GameDetails>) => setDetails((latest) => ({ ...latest, ...changes }));
  // Set by the thumbnail field as well, so the details can't be saved while a picture is on its
  // way.
  const [isUpdating, setUpdating] = useState(false);
  const isLoading = isUpdating || props.disabled;

  const save = async () => {
    // The dialog's `onApply` gets here without the button, so being disabled there isn't enough to
    // prevent a second request.
    if (!session || isLoading) return;
    // The checks come before `setUpdating`, so returning early leaves the form unlocked. If owners
    // and authors are both missing, only the owners are mentioned at first.
    if (details.ownerIds.length === 0)
      return showAlert({
        title: msg('Select an owner'),
        message: msg('You must select at least one user to be the owner of the game.'),
      });
    if (details.authorIds.length === 0)
      return showAlert({
        title: msg('Select an author'),
        message: msg('You must select at least one user to be the author of the game.'),
      });
    setUpdating(true);
    try {
      const { onGameUpdated } = props;
      const updated = await saveGameDetails({ game, details, webBuild, profile, session, onGameUpdated });
      // Checked after the wait, since the project may have been closed meanwhile; `isAlive` goes
      // first, so that a closed one isn't asked for its id. Another game's project may be open,
      // too, and must not get these details.
      if (project?.isAlive && project.getProjectUuid() === game.id)
        copyDetailsToProject(project, updated, details, loadedDetails);
      // Whoever gives a game away doesn't see it any more.
      if (!details.ownerIds.includes(profile.id)) void userGames.fetchGamesAgain();
      onClose();
    } catch (error) {
      // Other errors aren't expected here and go on to the caller, after `finally` has unlocked
      // the form.
      if (!(error instanceof GameDetailsError)) throw error;
      // Only the answer may have been lost.
      void userGames.fetchGamesAgain();
      showErrorBox({
        message: error.message,
        rawError: error.cause,
        errorId: error.errorId,
      });
    } finally {
      // Needed after failures above all: without it, the dialog could be neither corrected nor
      // closed.
      setUpdating(false);
    }
  };

  return (
    <Dialog
      open
      id="game-details-dialog"
      title={game.gameName}
      maxWidth="md"
      cannotBeDismissed={isLoading}
      onRequestClose={onClose}
      onApply={save}
      actions={[
        <FlatButton key="close" label={t('Close')} disabled={isLoading} onClick={onClose} />,
        <DialogPrimaryButton
          key="save"
          primary
          label={t('Save')}
          icon={isLoading && <CircularProgress size={16} />}
          disabled={isLoading}
          onClick={save}
        />,
      ]}
    >
      <ColumnStack noMargin>
        <PublicGameProperties
          {...details}
          disabled={isLoading}
          setName={(name) => change({ name })}
          nameNote={!details.name.trim() && t('Without a name, it will be called "Untitled game".')}
          setDescription={(description) => change({ description })}
          setAuthorIds={(authorIds) => change({ authorIds })}
          setAuthorUsernames={(authorUsernames) => change({ authorUsernames })}
          setOrientation={(orientation) => change({ orientation })}
          thumbnail={
            <EditableGameThumbnail
              fullWidthOnMobile
              gameId={game.id}
              gameName={game.gameName}
              thumbnailUrl={getGameThumbnailUrl(game)}
              disabled={isLoading}
              onGameUpdated={props.onGameUpdated}
              onUpdatingGame={setUpdating}
            />
          }
        />
        <GamesWebsiteFields
          details={details}
          onChange={change}
          disabled={isLoading}
          // The builds of others who own the game aren't in the list.
          canBePublished={!!webBuild || !!game.publicWebBuildId}
        />
        <div>
          <FlatButton
            primary
            leftIcon={<DeleteIcon fontSize="small" />}
            label={t('Unregister game')}
            disabled={isLoading}
            onClick={() => props.onUnregisterGame()}
          />
        </div>
      </ColumnStack>
    </Dialog>
  );
}
