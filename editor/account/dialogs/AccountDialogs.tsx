/*
 * Picks the dialog by the name in `user.screens` and connects it to the methods of the signed-in
 * user. Data goes down as props, and what the user does comes back through the callbacks. There is
 * one busy flag and one error for all dialogs, so they belong to whichever is open. The methods
 * are passed as bare references and therefore have to work without being called on `user`.
 */
import { useStoreValue } from '@foundation/Store';
import type { SignedInUser } from '../internal/SignedInUser';
import { ChangeEmailDialog } from './ChangeEmailDialog';
import { CreateAccountDialog } from './CreateAccountDialog';
import { EditProfileDialog } from './EditProfileDialog';
import { EmailVerificationDialog } from './EmailVerificationDialog';
import { LoginDialog } from './LoginDialog';

/** The dialog of the account that is open. A new one gets its name in `AccountDialog`, and its case here. */
export function AccountDialogs({ user }: { user: SignedInUser }) {
  const { openedDialog, isBusy, error } = useStoreValue(user.screens, (state) => state);
  // Read before the switch, also for dialogs that don't need them, because React hooks must run in
  // the same order on each render.
  const profile = useStoreValue(user.store, (state) => state.profile);
  const session = useStoreValue(user.store, (state) => state.session);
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
    // Without a profile nothing is drawn, although the dialog counts as open. It appears once the
    // store has one.
    case 'editProfile':
      return (
        profile && (
          <EditProfileDialog
            profile={profile}
            onClose={user.closeDialog}
            onEdit={user.onSaveProfile}
            onUpdateFollow={user.onUpdateFollow}
            onDelete={user.onDeleteAccount}
            actionInProgress={isBusy}
            error={error}
            onForgetError={user.forgetError}
          />
        )
      );
    // Waits for the session in the same way, since the present address comes from there.
    case 'changeEmail':
      return (
        session && (
          <ChangeEmailDialog
            email={session.email}
            onClose={user.closeDialog}
            onChangeEmail={user.onChangeEmail}
            changeEmailInProgress={isBusy}
            error={error}
            onForgetError={user.forgetError}
          />
        )
      );
    // The two options travel with the opened dialog, so whoever opens it decides on them. The
    // shared busy flag and error aren't passed on.
    case 'verifyEmail':
      return (
        <EmailVerificationDialog
          sendEmailAutomatically={openedDialog.sendEmailAutomatically}
          showSendEmailButton={openedDialog.showSendEmailButton}
          onSendEmail={user.onSendEmailVerification}
          onRefresh={user.onRefreshIdentity}
          onClose={user.closeDialog}
        />
      );
    // Reached also when no dialog is open, as the name is undefined then.
    default:
      return null;
  }
}
