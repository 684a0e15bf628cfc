import { useStoreValue } from '@foundation/Store';
import type { SignedInUser } from '../internal/SignedInUser';
import { CreateAccountDialog } from './CreateAccountDialog';
import { LoginDialog } from './LoginDialog';

/** The dialog of the account that is open. A new one gets its name in `AccountDialog`, and its case here. */
export function AccountDialogs({ user }: { user: SignedInUser }) {
  const { openedDialog, isBusy, error } = useStoreValue(user.screens, (state) => state);
  switch (openedDialog?.name) {
    case 'login':
      return (
        <LoginDialog
          onClose={user.closeDialog}
          onGoToCreateAccount={user.onOpenCreateAccountDialog}
          onLogin={user.onLogin}
          onLoginWithProvider={user.onLoginWithProvider}
          onForgotPassword={user.onResetPassword}
          loginInProgress={isBusy}
          error={error}
        />
      );
    case 'createAccount':
      return (
        <CreateAccountDialog
          onClose={user.closeDialog}
          onGoToLogin={user.onOpenLoginDialog}
          onCreateAccount={user.onCreateAccount}
          onLoginWithProvider={user.onLoginWithProvider}
          createAccountInProgress={isBusy}
          error={error}
        />
      );
    default:
      return null;
  }
}
