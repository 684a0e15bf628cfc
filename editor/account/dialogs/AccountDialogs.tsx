import { useStoreValue } from '@foundation/Store';
import type { SignedInUser } from '../internal/SignedInUser';
import { LoginDialog } from './LoginDialog';

/** The dialog of the account that is open. A new one gets its name in `AccountDialog`, and its line here. */
export function AccountDialogs({ user }: { user: SignedInUser }) {
  const { opened, isBusy, error } = useStoreValue(user.dialogs, (state) => state);
  const onClose = () => user.dialogs.update({ opened: null });
  switch (opened?.name) {
    case 'login':
      return <LoginDialog onClose={onClose} onLogin={user.onLogin} loginInProgress={isBusy} error={error} />;
    default:
      return null;
  }
}
