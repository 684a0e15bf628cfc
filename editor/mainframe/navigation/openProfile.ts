import type { Frame } from '../state/Frame';

/** Shows the account of the user, who may have to log in first. */
export async function openProfile({ store, getServices }: Frame): Promise<void> {
  const { authenticatedUser } = getServices();
  // Right after the start, it isn't known yet whether somebody is signed in.
  await authenticatedUser.store.waitFor(({ loginState }) => loginState !== null);
  if (authenticatedUser.store.getState().session) store.update({ openedDialog: { name: 'profile' } });
  else authenticatedUser.onOpenLoginDialog();
}
