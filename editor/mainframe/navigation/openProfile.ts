import type { Frame } from '../state/Frame';

/** Shows the account of the user, who may have to log in first. */
export function openProfile({ store, getServices }: Frame): void {
  const { authenticatedUser } = getServices();
  if (authenticatedUser.store.getState().session) store.update({ openedDialog: { name: 'profile' } });
  else authenticatedUser.onOpenLoginDialog();
}
