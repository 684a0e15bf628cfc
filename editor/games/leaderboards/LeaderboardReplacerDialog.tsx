/*
 * Replaces the leaderboards that a project took over from its source game with copies of its own,
 * in two stages that a single state value tells apart. While the progress is null, a prompt offers
 * either the login or the creation. Agreeing sets the progress to 0, which swaps the prompt for
 * the progress dialog while replaceProjectLeaderboards works and reports back. That call resolves
 * with the errors it met: with none the dialog closes itself, otherwise they are listed and Retry
 * runs again for the failed ids.
 */
import type { Project } from '@core/library';
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Table } from '@ui/lists/Table';
import { LinearProgress } from '@ui/status/LinearProgress';
import { Text } from '@ui/text/Text';
import { useContext, useState } from 'react';
import { useUserGames } from '../UserGames';
import { useGameLeaderboards } from './LeaderboardProvider';
import { type LeaderboardCopyError, replaceProjectLeaderboards } from './replaceProjectLeaderboards';

interface LeaderboardReplacerDialogProps {
  project: Project;
  /** The game that the project was made from. */
  sourceGameId: string;
  /** The ids of those that the project uses. */
  leaderboardsToReplace: readonly string[];
  onClose(): void;
}

/** Offers a new game leaderboards of its own, in place of those of the game that it was made from. */
export function LeaderboardReplacerDialog({
  project,
  sourceGameId,
  leaderboardsToReplace,
  onClose,
}: LeaderboardReplacerDialogProps) {
  // Without a session the prompt offers the login instead of the creation, and replace does
  // nothing.
  const session = useAuthenticatedUser((user) => user.session);
  const userGames = useUserGames();
  const { listLeaderboards } = useGameLeaderboards();
  /** Null until the user has agreed. */
  const [progress, setProgress] = useState<number | null>(null);
  // What the last run left undone. It is empty while a run is under way, which is how the progress
  // dialog tells waiting from failure.
  const [errors, setErrors] = useState<LeaderboardCopyError[]>([]);

  // The ids are a parameter because the runs differ: the first one gets all that the project uses,
  // a retry just those that failed. With three ids of which one fails, the retry is called with
  // that one, so finished copies aren't made twice.
  const replace = async (ids: readonly string[]) => {
    if (!session) return;
    // Removes Retry and disables Abandon until the new run has ended, so that no second run can be
    // started from the dialog meanwhile.
    setErrors([]);
    // Leaving null is what closes the prompt; it doesn't come back after a failure.
    setProgress(0);
    const failed = await replaceProjectLeaderboards({
      userGames,
      session,
      project,
      sourceGameId,
      leaderboardsToReplace: ids,
      onProgress: setProgress,
    });
    // Events that are on the screen have asked for the list before there were any.
    listLeaderboards().catch((error) => console.error('Unable to fetch leaderboards', error));
    // The list above is not awaited, so a slow or failed refresh neither delays the result nor
    // counts as an error here.
    setErrors(failed);
    if (failed.length === 0) onClose();
  };
  // Compared with null, not tested for truth, because 0 is the progress of a run that has just
  // begun.
  return progress === null ? (
    <LeaderboardReplacerPromptDialog
      isSignedIn={!!session}
      onReplace={() => void replace(leaderboardsToReplace)}
      onClose={onClose}
    />
  ) : (
    <LeaderboardReplacerProgressDialog
      progress={progress}
      errors={errors}
      onRetry={() => void replace(errors.map(({ leaderboardId }) => leaderboardId))}
      onAbandon={onClose}
    />
  );
}

interface LeaderboardReplacerPromptDialogProps {
  isSignedIn: boolean;
  onReplace(): void;
  onClose(): void;
}

function LeaderboardReplacerPromptDialog({
  isSignedIn,
  onReplace,
  onClose,
}: LeaderboardReplacerPromptDialogProps) {
  const { onOpenLoginDialog } = useContext(AuthenticatedUserContext);
  // Logging in doesn't start the creation: the button changes once there is a session, and the
  // user has to press it then.
  const action = isSignedIn
    ? {
        id: 'create-and-replace-new-leaderboard',
        label: t('Create new leaderboards now'),
        onClick: onReplace,
      }
    : { id: 'login-now', label: t('Login now'), onClick: onOpenLoginDialog };
  return (
    <Dialog
      open
      title={t('Set up new leaderboards for this game')}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[
        <FlatButton key="close" label={t('Close')} onClick={onClose} />,
        <DialogPrimaryButton key="action" primary {...action} />,
      ]}
    >
      <Text>
        {t(
          'This game is using leaderboards. Varnoth will create new leaderboards for this game in your account, so that the game is ready to be played and players can send their scores.',
        )}
      </Text>
      <Text>
        {t(
          'If you skip this step, you can still do it manually later from the leaderboards panel in your Games Dashboard.',
        )}
      </Text>
    </Dialog>
  );
}

interface LeaderboardReplacerProgressDialogProps {
  /**
   * Goes to the bar unchanged, and starts from 0 again with each retry.
   */
  progress: number;
  errors: readonly LeaderboardCopyError[];
  onRetry(): void;
  onAbandon(): void;
}

function LeaderboardReplacerProgressDialog({
  progress,
  errors,
  onRetry,
  onAbandon,
}: LeaderboardReplacerProgressDialogProps) {
  // Decides about the error table, the Retry button, and whether the other button is a disabled
  // "Please wait..." or an enabled "Abandon". As the dialog can't be dismissed, Abandon is the
  // user's way out after a failure; nothing here undoes the copies that succeeded.
  const hasFailed = errors.length > 0;
  return (
    <Dialog
      open
      aria-label={t('Preparing the leaderboard for your game...')}
      maxWidth="sm"
      cannotBeDismissed
      actions={[
        <FlatButton
          key="abandon"
          label={hasFailed ? t('Abandon') : t('Please wait...')}
          disabled={!hasFailed}
          onClick={onAbandon}
        />,
        hasFailed && <DialogPrimaryButton key="retry" primary label={t('Retry')} onClick={onRetry} />,
      ]}
    >
      <Text>{t('Preparing the leaderboard for your game...')}</Text>
      <div style={{ display: 'flex', padding: '8px 0' }}>
        <LinearProgress variant="determinate" value={progress} />
      </div>
      {hasFailed && (
        <>
          <Text>{t('There were errors when preparing new leaderboards for the project.')}</Text>
          <Table
            columns={[t('Leaderboard ID'), t('Error')]}
            rows={errors.map(({ leaderboardId, error }) => [leaderboardId, error])}
          />
        </>
      )}
    </Dialog>
  );
}
