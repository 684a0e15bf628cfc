import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';

/** Shows the account of the user, who may have to log in first. */
export async function openProfile(frame: Frame): Promise<void> {
  const { store } = frame;
  const { authenticatedUser } = frame.getServices();
  const user = authenticatedUser.store;
  if (user.getState().loginState === null) {
    // Right after the start, it isn't known yet whether somebody is signed in: the dialog waits for it.
    openDialog(frame, { name: 'profile' });
    // This also starts the sign-in service again if it couldn't be loaded. It rejects while nobody is signed in.
    authenticatedUser.onRefreshUserProfile().catch(() => {});
    await user.waitFor(({ loginState }) => loginState !== null);
    if (store.getState().openedDialog?.name !== 'profile') return;
    if (!user.getState().session) store.update({ openedDialog: null });
  }
  if (user.getState().session) openDialog(frame, { name: 'profile' });
  else authenticatedUser.onOpenLoginDialog();
}
