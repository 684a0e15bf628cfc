import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { type ReactNode, Suspense, useCallback, useEffect, useState } from 'react';
import { AuthenticatedUserContext } from './AuthenticatedUserContext';
import type { Authentication } from './Authentication';
import { SignedInUser } from './internal/SignedInUser';

const AccountDialogs = loadLater(async () => (await import('./dialogs/AccountDialogs')).AccountDialogs);

interface AuthenticatedUserProviderProps {
  authentication: Authentication;
  /**
   * Removes what other parts of the editor stored for the user, who has logged out, or was signed out by the service.
   */
  cleanUpAfterLogout?(userId: string, hasLoggedOut: boolean): Promise<unknown>;
  children: ReactNode;
}

/** The context value never changes, so that no change of the user renders the editor. */
export function AuthenticatedUserProvider(props: AuthenticatedUserProviderProps) {
  const cleanUp = useStableCallback(async (userId: string, hasLoggedOut: boolean) =>
    props.cleanUpAfterLogout?.(userId, hasLoggedOut),
  );
  const [user] = useState(() => new SignedInUser(props.authentication, cleanUp));
  useEffect(() => user.start(), [user]);
  return (
    <AuthenticatedUserContext.Provider value={user}>
      {props.children}
      <AccountScreens user={user} />
    </AuthenticatedUserContext.Provider>
  );
}

function AccountScreens({ user }: { user: SignedInUser }) {
  const isDialogOpen = useStoreValue(user.screens, ({ openedDialog }) => openedDialog !== null);
  const message = useStoreValue(user.screens, (state) => state.message);
  // A new function for each message, so that each is shown for its full time.
  const hide = useCallback(() => user.screens.update({ message: null }), [user, message]);
  return (
    <>
      {isDialogOpen && (
        <Suspense>
          <AccountDialogs user={user} />
        </Suspense>
      )}
      <MessageSnackbar
        visible={message !== null}
        message={<span id="snackbar-message">{message}</span>}
        hide={hide}
      />
    </>
  );
}
