/*
 * Offers two small buttons that ask the user service to update the account's Discord role or its
 * forum group. Both are the same button with a different request, tooltip and choice of error
 * message. A click runs the request, shows a check mark or an alert, and frees the button again
 * after a pause.
 */
import type { Session } from '@editor/services/makeServiceClient';
import { userApi } from '@editor/services/user';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { IconButton } from '@ui/buttons/IconButton';
import type { AlertOptions } from '@ui/dialogs/AlertDialogContext';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { CheckIcon, ReloadIcon } from '@ui/icons/icons';
import { useState } from 'react';

/**
 * How long the button stays disabled after a request has ended, which is also how long the check
 * mark is visible.
 */
const pauseMs = 3000;

interface CommunitySyncButtonProps {
  tooltip: MessageDescriptor;
  /**
   * Has to reject on failure, because resolving is what brings up the check mark.
   */
  sync(): Promise<void>;
  /**
   * Turns whatever sync rejected with into the alert for the user.
   */
  getAlert(error: unknown): AlertOptions;
}

/** Tells another site of the community what the user's account has earned. */
function CommunitySyncButton({ tooltip, sync, getAlert }: CommunitySyncButtonProps) {
  const { showAlert } = useAlertDialogs();
  const isMounted = useIsMounted();
  // Null means that the button can be pressed. Both other values disable it, so requests can't
  // overlap.
  const [state, setState] = useState<'syncing' | 'success' | null>(null);
  const run = async () => {
    setState('syncing');
    try {
      await sync();
      setState('success');
    } catch (error) {
      console.error('Error while syncing with the community:', error);
      // The alert isn't awaited, so the pause starts at once. The state remains 'syncing' after a
      // failure, which keeps the button disabled without a check mark.
      void showAlert(getAlert(error));
    }
    // Runs after success and failure alike. A request of 800 ms thus blocks the button for about
    // 3800 ms. The user may close the profile in the meantime, hence the check before the state is
    // set.
    setTimeout(() => isMounted.current && setState(null), pauseMs);
  };
  return (
    <IconButton size="small" tooltip={tooltip} disabled={state !== null} onClick={() => run()}>
      {state === 'success' ? <CheckIcon fontSize="small" /> : <ReloadIcon fontSize="small" />}
    </IconButton>
  );
}

/**
 * False for errors that carry no code of the web API, such as a lost connection, so these get the
 * general failure alert.
 */
const hasCode = (error: unknown, code: string): boolean => extractWebApiError(error)?.code === code;

/**
 * An unknown Discord user is something that the person can correct, so that code gets its own
 * advice. Any other error goes to the general alert.
 */
export const DiscordSyncButton = ({ session }: { session: Session }) => (
  <CommunitySyncButton
    tooltip={msg("Sync your role on Varnoth's Discord server")}
    sync={() =>
      userApi('POST /user/:id/action/update-discord-role', {
        path: { id: session.userId },
        session,
        body: {},
      })
    }
    getAlert={(error) =>
      hasCode(error, 'discord-role-update/discord-user-not-found')
        ? {
            title: msg('Discord user not found'),
            message: msg(
              "Ensure you don't have any typo in your username and that you have joined the Varnoth Discord server.",
            ),
          }
        : failureAlert(
            msg('Discord username sync failed'),
            error,
            msg('Something went wrong while syncing your Discord username. Please try again later.'),
          )
    }
  />
);

/**
 * The session must have an email here, as the alert for a missing forum account names the address
 * that was looked up.
 */
export const ForumSyncButton = ({ session }: { session: Session & { email: string } }) => (
  <CommunitySyncButton
    tooltip={msg("Sync your account's level on the Varnoth forum")}
    sync={() =>
      userApi('POST /user/:id/action/update-discourse-group', {
        path: { id: session.userId },
        session,
        body: {},
      })
    }
    getAlert={(error) =>
      hasCode(error, 'discourse-group-update/discourse-user-not-found')
        ? {
            title: msg('Forum account not found'),
            message: msg(
              'No forum account was found with email {email}. Make sure you have created an account on the Varnoth forum with this email.',
              { email: session.email },
            ),
          }
        : failureAlert(
            msg('Forum sync failed'),
            error,
            msg('Something went wrong while syncing your forum access. Please try again later.'),
          )
    }
  />
);
