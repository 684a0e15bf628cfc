/*
 * Asks the user whether to join a team, and sends the acceptance to the server. Ignoring the
 * invitation or closing the dialog only calls onClose, so no request goes out. Accepting keeps a
 * fixed order: join the team, mark the notification as seen, close, and then refresh the
 * notifications, the limits and the profile. A refused acceptance goes through getRefusalText into
 * the error state, which is shown under the text while the buttons become usable again.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { reloadIfFailed } from '@editor/services/lostAnswers';
import { userApi } from '@editor/services/user';
import { t } from '@foundation/i18n';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { CircularProgress } from '@ui/status/CircularProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useContext, useState } from 'react';
import type { TeamInvitation } from './notifications';

/**
 * Status 404 is tested before the code, so it wins whatever code comes with it. An error that
 * isn't a web API error gives no refusal at all, and the optional chaining then lets it fall
 * through to the general text.
 */
function getRefusalText(error: unknown): string {
  const refusal = extractWebApiError(error);
  if (refusal?.status === 404) return t('This invitation is no longer valid.');
  return refusal?.code === 'team-member-invitation/already-accepted'
    ? t('You are already a member of this team.')
    : t('An error occurred while accepting the invitation. Please try again later.');
}

interface TeamInvitationDialogProps {
  invitation: TeamInvitation;
  onClose: () => void;
}

export function TeamInvitationDialog({ invitation, onClose }: TeamInvitationDialogProps) {
  const { teamId, notificationId, inviterEmail } = invitation;
  const user = useContext(AuthenticatedUserContext);
  const [isAccepting, setIsAccepting] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const accept = async () => {
    const { session } = user.store.getState();
    // The buttons are disabled during a call, but onApply of the dialog stays active, so this
    // check is what stops a second request from the keyboard. Without a session, nothing happens
    // and no error is shown.
    if (isAccepting || !session) return;
    setIsAccepting(true);
    setError(null);
    // Used twice: reloadIfFailed gets it together with the acceptance call, and the normal path
    // runs it at the end.
    const refresh = () => Promise.all([user.refresh('notifications', 'limits'), user.onRefreshUserProfile()]);
    try {
      const call = { path: { id: teamId }, session, body: {} };
      await reloadIfFailed(userApi('POST /team/:id/action/accept-invitation', call), refresh);
      await userApi('POST /notification/action/mark-as-seen', {
        session,
        body: { notifications: [{ notificationId, seen: true }] },
        // The user is in the team, whatever becomes of the notification.
      }).catch((failure) => console.error('The accepted invitation stays marked as new:', failure));
      // Closing comes before the refresh, so the user doesn't wait for the reloaded data.
      onClose();
      await refresh();
    } catch (failure) {
      console.error('An error occurred while accepting team invitation:', failure);
      setError(getRefusalText(failure));
      // Only the failure path resets this. After a success, the buttons stay disabled while the
      // host removes the dialog.
      setIsAccepting(false);
    }
  };

  return (
    <Dialog
      open
      title={t('Team invitation')}
      maxWidth="sm"
      onRequestClose={onClose}
      // A click beside the dialog must not accept.
      cannotBeDismissed
      onApply={() => accept()}
      actions={[
        <FlatButton key="ignore" label={t('Ignore')} disabled={isAccepting} onClick={onClose} />,
        <RaisedButton
          key="accept"
          primary
          label={t('Accept')}
          icon={isAccepting ? <CircularProgress size={20} /> : undefined}
          disabled={isAccepting}
          onClick={() => accept()}
        />,
      ]}
    >
      <ColumnStack noMargin>
        <Text>{t("You've been invited to join a team by {inviterEmail}", { inviterEmail })}</Text>
        <Text>
          {t(
            'By accepting, the team admin will be able to access your projects and may update your profile information such as your username.',
          )}
        </Text>
        {error && <NoticeMessage kind="error">{error}</NoticeMessage>}
      </ColumnStack>
    </Dialog>
  );
}
