import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';

let refreshing: Promise<void> | null = null;

/**
 * Resolves to 0 when the user can pay the price. Credits may have been bought elsewhere since the balance was loaded, so
 * it is loaded again before any are missing.
 */
export async function findMissingCredits(user: AuthenticatedUser, price: number): Promise<number> {
  const count = () => Math.max(0, price - (user.store.getState().limits?.credits.userBalance.amount ?? 0));
  if (count() > 0) {
    // After a double click, the first of two requests would change nothing.
    refreshing ??= user.refresh('limits').finally(() => {
      refreshing = null;
    });
    await refreshing;
  }
  return count();
}
