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
  children: ReactNode;
}

/** The context value never changes, so that no change of the user renders the editor. */
export function AuthenticatedUserProvider({ authentication, children }: AuthenticatedUserProviderProps) {
  const [user] = useState(() => new SignedInUser(authentication));
  useEffect(() => user.start(), [user]);
  return (
    <AuthenticatedUserContext.Provider value={user}>
      {children}
      <AccountScreens user={user} />
    </AuthenticatedUserContext.Provider>
  );
}

function AccountScreens({ user }: { user: SignedInUser }) {
  const isOpen = useStoreValue(user.dialogs, ({ opened }) => opened !== null);
  const message = useStoreValue(user.dialogs, (state) => state.message);
  const hide = useCallback(() => user.dialogs.update({ message: null }), [user]);
  return (
    <>
      {isOpen && (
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
